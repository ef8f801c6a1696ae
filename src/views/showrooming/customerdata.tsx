import type { CustomerDataModal } from "../../order/showrooming/CustomerDataModal";
import { EmailAutoComplete } from "../../widgets/fields/EmailAutoComplete";
import { PersonFields } from "../../widgets/fields/PersonFields";
import { Screen } from "../../widgets/Screen";

export default function CustomerData({ ctrl }: { ctrl: CustomerDataModal }) {
  return (
    <Screen
      title={ctrl.isPickup ? "Completar Informações" : "Completar Endereço"}
      onClose={() => ctrl.closeModal()}
      onSubmit={() => ctrl.confirmCustomerData()}
      action="Confirmar"
      disabled={ctrl.email.isWrong}
    >
      <PersonFields form={ctrl} fields={ctrl.phoneField} />
      <EmailAutoComplete entry={ctrl.email} />
      <PersonFields form={ctrl} fields={ctrl.addressFields} />
    </Screen>
  );
}
