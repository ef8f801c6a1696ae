import { Mail, Plus } from "lucide-preact";
import type { ReceiptMail } from "../widgets/ReceiptMail";
import { Screen } from "../widgets/Screen";
import { SwipeRow } from "../widgets/SwipeRow";

export default function ReceiptMailWindow({ ctrl }: { ctrl: ReceiptMail }) {
  return (
    <Screen
      title="Envio de Comprovantes"
      onClose={() => ctrl.close()}
      footer={
        <button type="submit" disabled={ctrl.mails.length === 0} onClick={() => ctrl.send()}>
          <Mail /> Enviar
        </button>
      }
    >
      <form
        class="bar"
        onSubmit={(event) => {
          event.preventDefault();
          ctrl.add();
        }}
      >
        <label>
          Para
          <input
            inputMode="email"
            autoComplete="off"
            autoCapitalize="none"
            value={ctrl.typed}
            onInput={(event) => {
              ctrl.typed = event.currentTarget.value;
            }}
          />
        </label>
        <button type="button" aria-label="Adicionar" onClick={() => ctrl.add()}>
          <Plus />
        </button>
      </form>
      <h2>Comprovante(s) enviado para:</h2>
      <ul class="rows">
        {ctrl.mails.map((address) => (
          <li key={address}>
            <SwipeRow
              actions={
                <button type="button" aria-label={`Remover ${address}`} onClick={() => ctrl.remove(address)}>
                  Remover
                </button>
              }
            >
              {address}
            </SwipeRow>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
