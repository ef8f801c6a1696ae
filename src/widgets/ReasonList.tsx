import type { ReturnReason } from "../postsale/Transaction";

interface Props {
  reasons: ReturnReason[];
  chosen: ReturnReason | undefined;
  choose(reason: ReturnReason): void;
}

/** The store's reasons for a return, of which one is chosen. */
export function ReasonList({ choose, chosen, reasons }: Props) {
  return (
    <ul class="rows returned">
      {reasons.map((reason) => (
        <li key={reason}>
          <label>
            <input type="radio" name="reason" checked={reason === chosen} onChange={() => choose(reason)} />
            <span>{reason.description}</span>
          </label>
        </li>
      ))}
    </ul>
  );
}
