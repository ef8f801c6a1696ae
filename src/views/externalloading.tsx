import { APP_NAME_DESC } from "../foundation/AppFields";
import { Screen } from "../widgets/Screen";

export default function ExternalLoading() {
  return (
    <Screen title={APP_NAME_DESC}>
      <div class="logo" />
    </Screen>
  );
}
