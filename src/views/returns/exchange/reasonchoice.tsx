import type { ReasonChoice } from "../../../postsale/exchange/ReasonChoice";
import "../../../themes/postsale.css";

export default function ReasonChoiceList({ ctrl }: { ctrl: ReasonChoice }) {
  const { app, item, marked, reasons } = ctrl;
  return (
    <>
      <p>
        <b>{item.productDescription}</b>
        <br />
        Cód. {app.fields.getItemDisplayCode(item)}
      </p>
      <ul class="rows returned">
        {reasons.map((reason) => (
          <li key={reason}>
            <label>
              <input
                type="radio"
                name="reason"
                checked={reason === marked}
                onChange={() => ctrl.reasonSelected(reason)}
              />
              <span>{reason.description}</span>
            </label>
          </li>
        ))}
      </ul>
    </>
  );
}
