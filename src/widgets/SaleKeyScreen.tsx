import type { App } from "../app";
import type { SaleKeyForm } from "../postsale/SaleKeyForm";
import { bind, focus } from "./bind";
import { FlowBack } from "./FlowBack";
import { Screen } from "./Screen";

interface Props {
  title: string;
  ctrl: { app: App; form: SaleKeyForm };
}

/** Asks for the data on a receipt, to find its sale. */
export function SaleKeyScreen({ title, ctrl: { app, form } }: Props) {
  return (
    <Screen
      title={title}
      before={<FlowBack app={app} />}
      onSubmit={() => form.search()}
      footer={
        <button type="submit" disabled={!form.isComplete}>
          Avançar
        </button>
      }
    >
      <h2>Identifique o cupom manualmente</h2>
      <label>
        NSU venda
        <input
          {...bind(form, "nsu")}
          ref={focus}
          inputMode="numeric"
          placeholder="Digite o NSU da venda"
          autoComplete="off"
        />
      </label>
      <label>
        Data da Compra
        <input type="date" {...bind(form, "day")} max={form.today} />
      </label>
      {!form.isLong && (
        <>
          <label>
            Código da Loja
            <input
              {...bind(form, "storeNumber")}
              onBlur={() => form.completeStoreNumber()}
              inputMode="tel"
              placeholder="Digite código da loja"
              autoComplete="off"
            />
          </label>
          <label>
            Número do PDV
            <input
              {...bind(form, "terminal")}
              inputMode="numeric"
              placeholder="Digite número do PDV"
              autoComplete="off"
            />
          </label>
        </>
      )}
    </Screen>
  );
}
