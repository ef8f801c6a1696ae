import { APP_NAME_DESC } from "../foundation/AppFields";
import type { Unavailable } from "../shell/Unavailable";
import { Screen } from "../widgets/Screen";

export default function UnavailableScreen({ ctrl }: { ctrl: Unavailable }) {
  return (
    <Screen
      title={APP_NAME_DESC}
      onSubmit={() => ctrl.backToSale()}
      footer={<button type="submit">Voltar à venda</button>}
    >
      <p>{ctrl.subject} ainda não está disponível.</p>
    </Screen>
  );
}
