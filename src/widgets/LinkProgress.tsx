import { Link } from "lucide-preact";

interface Props {
  message: string;
  /** More steps will follow. */
  isBusy: boolean;
  isCopied: boolean;
}

/** Shows how far a payment link is on its way to the customer. */
export function LinkProgress({ message, isBusy, isCopied }: Props) {
  return (
    <div class="card-reader">
      <figure>
        <Link aria-hidden />
        <figcaption aria-busy={isBusy}>{isCopied ? "Link Copiado!" : "Link de Pagamento"}</figcaption>
      </figure>
      <p role="status">{message}</p>
    </div>
  );
}
