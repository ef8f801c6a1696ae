import { Plus } from "lucide-preact";
import type { FiscalMenuModal } from "../../fiscal/FiscalMenuModal";
import { bind, bindDigits } from "../../widgets/bind";
import { FiscalScreen } from "../../widgets/FiscalScreen";
import { MaskedField } from "../../widgets/fields/MaskedField";
import { TextField } from "../../widgets/fields/TextField";
import { SwipeRow } from "../../widgets/SwipeRow";
import { Tabs } from "../../widgets/Tabs";

const stockTypes = { FULL: "Estoque Total", PARTIAL: "Estoque Parcial" } as const;

export default function PafNfceRecords({ ctrl }: { ctrl: FiscalMenuModal }) {
  const { finalDate, initialDate, stockType } = ctrl.searchParams;
  const report = {
    canGenerate: initialDate.length === 8 && finalDate.length === 8,
    generate: () => ctrl.generatePafNfceRecords(),
  };
  return (
    <FiscalScreen ctrl={ctrl} heading="Registros do PAF-NFC-e" report={report}>
      <div class="bar">
        <MaskedField label="De" pattern="99/99/9999" {...bindDigits(ctrl.searchParams, "initialDate")} />
        <MaskedField label="Até" pattern="99/99/9999" {...bindDigits(ctrl.searchParams, "finalDate")} />
      </div>
      <Tabs tabs={stockTypes} chosen={stockType} choose={(type) => ctrl.changeStockType(type)} />
      {stockType === "PARTIAL" && <Products ctrl={ctrl} />}
    </FiscalScreen>
  );
}

function Products({ ctrl }: { ctrl: FiscalMenuModal }) {
  const { productCodes, productDescriptions } = ctrl.searchParams;
  return (
    <>
      <List
        ctrl={ctrl}
        title="Códigos de produtos"
        label="Cód. Prod."
        field="productCode"
        keypad={ctrl.app.fields.productCodeType === "numeric" ? "tel" : "text"}
        entries={productCodes}
        add={() => ctrl.addProductCode()}
        remove={(code) => ctrl.removeProductCode(code)}
      />
      <List
        ctrl={ctrl}
        title="Descrições de produtos"
        label="Descrição"
        field="productDescription"
        keypad="text"
        entries={productDescriptions}
        add={() => ctrl.addProductDescription()}
        remove={(description) => ctrl.removeProductDescription(description)}
      />
    </>
  );
}

interface ListProps {
  ctrl: FiscalMenuModal;
  title: string;
  label: string;
  field: "productCode" | "productDescription";
  keypad: "tel" | "text";
  entries: string[] | undefined;
  add(): void;
  remove(entry: string): void;
}

function List({ ctrl, title, label, field, keypad, entries = [], add, remove }: ListProps) {
  return (
    <>
      <h3>{title}</h3>
      <form
        class="bar"
        onSubmit={(event) => {
          event.preventDefault();
          add();
        }}
      >
        <TextField label={label} {...bind(ctrl.searchParams, field)} inputMode={keypad} />
        <button type="button" aria-label="Adicionar" onClick={add}>
          <Plus />
        </button>
      </form>
      <ul class="rows">
        {entries.map((entry) => (
          <li key={entry}>
            <SwipeRow
              actions={
                <button type="button" aria-label={`Remover ${entry}`} onClick={() => remove(entry)}>
                  Remover
                </button>
              }
            >
              {entry}
            </SwipeRow>
          </li>
        ))}
      </ul>
    </>
  );
}
