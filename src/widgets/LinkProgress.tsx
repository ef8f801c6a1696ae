import { Link } from "lucide-preact";

interface Props {
  message: string;
  /** There is more to come. */
  isBusy: boolean;
  isCopied: boolean;
}

/** A payment link on its way to the customer. */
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
