/** Stands in for every screen that does not exist yet. */
export default function Unavailable() {
  return <p>Esta tela ainda não está disponível.</p>;
}
