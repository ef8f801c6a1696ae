import { formatDay } from "../../foundation/days";
import { MathUtils } from "../../foundation/MathUtils";
import type { InstalmentReview } from "../../payment/plans/InstalmentReview";

export default function Instalments({ ctrl: review }: { ctrl: InstalmentReview }) {
  const { downPaymentValue, instalments = [], totalValue } = review.plan;
  return (
    <>
      <dl class="facts instalments">
        {Boolean(downPaymentValue) && (
          <div>
            <dt>ENTRADA</dt>
            <dd>R$ {decimal(downPaymentValue)}</dd>
          </div>
        )}
        {instalments.map(({ number, dueDate, instalmentValue }) => (
          <div key={number}>
            <dt>
              {number + 1} - {formatDay(dueDate)}
            </dt>
            <dd>R$ {decimal(instalmentValue)}</dd>
          </div>
        ))}
      </dl>
      {review.insured && (
        <label>
          <input
            type="checkbox"
            checked={review.withInsurance}
            onChange={({ currentTarget }) => {
              review.withInsurance = currentTarget.checked;
            }}
          />
          Seguro Prestamista
        </label>
      )}
      <p>
        <b>Total: {decimal(totalValue)}</b>
      </p>
    </>
  );
}

function decimal(value: number | undefined): string {
  return MathUtils.round(value).toFixed(2);
}
