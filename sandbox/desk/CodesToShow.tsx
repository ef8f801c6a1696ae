import type { SimulatedCamera } from "../devices/simulatedCamera";
import { codesFor } from "./codes";

/** Whoever tries the app holds one of these before the camera, or types what it sees. */
export function CodesToShow({ camera }: { camera: SimulatedCamera }) {
  return (
    <form
      class="codes"
      aria-label="Câmera simulada"
      onSubmit={(event) => {
        event.preventDefault();
        const code = event.currentTarget.querySelector("input")?.value;
        if (code) camera.read(code);
      }}
    >
      <input aria-label="O que a câmera vê" placeholder="O que a câmera vê" autoComplete="off" />
      <button type="submit">Ler</button>
      {codesFor(camera).map(({ name, code }) => (
        <button type="button" key={code} onClick={() => camera.read(code)}>
          {name}
        </button>
      ))}
    </form>
  );
}
