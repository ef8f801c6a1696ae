import { Mail, Plus } from "lucide-preact";
import type { ReceiptMail } from "../fiscal/ReceiptMail";
import { focusFirst } from "../widgets/bind";
import { EmailAutoComplete } from "../widgets/fields/EmailAutoComplete";
import { Screen } from "../widgets/Screen";
import { SwipeRow } from "../widgets/SwipeRow";

export default function ReceiptMailWindow({ ctrl }: { ctrl: ReceiptMail }) {
  return (
    <Screen
      title="Envio de Comprovantes"
      onClose={() => ctrl.close()}
      footer={
        <button type="submit" disabled={!ctrl.canSend} onClick={() => ctrl.send()}>
          <Mail /> Enviar
        </button>
      }
    >
      <form
        class="bar"
        // When an address is known already, the keyboard stays closed.
        ref={ctrl.mails.length ? undefined : focusFirst}
        onSubmit={(event) => {
          event.preventDefault();
          ctrl.add();
        }}
      >
        <EmailAutoComplete entry={ctrl.entry} label="Para" />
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
