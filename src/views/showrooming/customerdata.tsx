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
      footer={
        <button type="submit" disabled={ctrl.email.isWrong}>
          Confirmar
        </button>
      }
    >
      <PersonFields form={ctrl} fields={ctrl.phoneField} />
      <EmailAutoComplete entry={ctrl.email} />
      <PersonFields form={ctrl} fields={ctrl.addressFields} />
    </Screen>
  );
}
