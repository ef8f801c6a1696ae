import type { Devices } from "../devices/simulatedDevices";
import { type Code, codesFor } from "./codes";
import { showCode } from "./showCode";

/** Codes to show to the app: the prepared ones, and a field for any other. */
export function Codes(devices: Devices) {
  return (
    <form
      class="codes"
      aria-label="Para ler"
      onSubmit={(event) => {
        event.preventDefault();
        const code = event.currentTarget.querySelector("input")?.value;
        if (code) showCode(devices, code);
      }}
    >
      <input aria-label="O que o aparelho lê" placeholder="O que o aparelho lê" autoComplete="off" />
      <button type="submit">Ler</button>
      {Object.entries(codesFor(devices)).map(([name, group], place) => (
        <details key={name} open={place === 0}>
          <summary>{name}</summary>
          {group.map((each) => (
            <Chip key={each.code} devices={devices} {...each} />
          ))}
        </details>
      ))}
    </form>
  );
}

function Chip({ devices, name, code }: Code & { devices: Devices }) {
  return (
    <button
      type="button"
      // Keeps the focus in the app: it may be in a field that the code is typed into.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => showCode(devices, code)}
    >
      {name}
    </button>
  );
}
