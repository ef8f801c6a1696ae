import type { PartnerPopup } from "../catalog/PartnerPopup";
import { bind, focus } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";

export default function ValidatePartner({ ctrl }: { ctrl: PartnerPopup }) {
  return (
    <div class="stack">
      {(["dig1", "dig2"] as const).map((digits) => (
        <div class="bar" key={digits}>
          <TextField label="Código" {...bind(ctrl, "barCode")} maxLength={50} />
          <label style={{ flex: "none", width: "12rem" }}>
            Dígitos Verificadores
            <input
              {...bind(ctrl, digits)}
              ref={digits === "dig1" ? focus : undefined}
              type="tel"
              maxLength={3}
              autoComplete="off"
            />
          </label>
        </div>
      ))}
    </div>
  );
}
