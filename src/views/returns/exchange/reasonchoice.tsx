import type { ReasonChoice } from "../../../postsale/exchange/ReasonChoice";
import { ReasonList } from "../../../widgets/ReasonList";

export default function ReasonChoiceContent({ ctrl }: { ctrl: ReasonChoice }) {
  const { app, item, marked, reasons } = ctrl;
  return (
    <>
      <p>
        <b>{item.productDescription}</b>
        <br />
        Cód. {app.fields.getItemDisplayCode(item)}
      </p>
      <ReasonList reasons={reasons} chosen={marked} choose={(reason) => ctrl.reasonSelected(reason)} />
    </>
  );
}
