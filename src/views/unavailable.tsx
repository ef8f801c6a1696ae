import { APP_NAME_DESC } from "../foundation/AppFields";
import { Screen } from "../widgets/Screen";

/** Stands in for every screen that does not exist yet. */
export default function Unavailable() {
  return (
    <Screen title={APP_NAME_DESC}>
      <p>Esta tela ainda não está disponível.</p>
    </Screen>
  );
}
