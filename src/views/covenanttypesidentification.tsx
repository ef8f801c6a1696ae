import { Screen } from "../widgets/Screen";

/** Shown in stores that identify members in a way that this app doesn't support. */
export default function CovenantTypesIdentification() {
  return (
    <Screen title="Convênio">
      <p>A identificação de conveniados não está disponível nesta loja.</p>
    </Screen>
  );
}
