import type { RFIDTypedTransactionTagDeactivationCtrl } from "../../../../../postsale/alarm/RFIDTypedTransactionTagDeactivationCtrl";
import { SaleKeyScreen } from "../../../../../widgets/SaleKeyScreen";

interface Props {
  ctrl: RFIDTypedTransactionTagDeactivationCtrl;
}

export default function RFIDTypedTransactionTagDeactivation({ ctrl }: Props) {
  return <SaleKeyScreen title="Desativação RFID" ctrl={ctrl} />;
}
