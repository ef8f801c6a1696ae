export default function CustomerPhoto({ ctrl: photo }: { ctrl: string }) {
  return <img class="face" src={`data:image/jpeg;base64,${photo}`} alt="Foto do Cliente" />;
}
