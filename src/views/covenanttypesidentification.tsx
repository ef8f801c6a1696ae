import { Screen } from "../widgets/Screen";

/** Where the store's members are identified in no way that this app knows. */
export default function CovenantTypesIdentification() {
  return (
    <Screen title="Convênio">
      <p>A identificação de conveniados não está disponível nesta loja.</p>
    </Screen>
  );
}
