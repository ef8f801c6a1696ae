import type { CustomerSearchCtrl } from "../customer/CustomerSearchCtrl";
import { focusFirst } from "../widgets/bind";
import { EmailAutoComplete } from "../widgets/fields/EmailAutoComplete";
import { Screen } from "../widgets/Screen";

export default function CustomerEmailSearch({ ctrl }: { ctrl: CustomerSearchCtrl }) {
  return (
    <Screen
      title="Identificação por E-mail"
      onSubmit={() => ctrl.searchEmail()}
      action="Pesquisar"
      disabled={!ctrl.email.defaultEmail}
    >
      <div ref={focusFirst}>
        <EmailAutoComplete entry={ctrl.email} required />
      </div>
    </Screen>
  );
}
