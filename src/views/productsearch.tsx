import type { ProductCtrl, ProductSearchParams } from "../catalog/ProductCtrl";
import { asTyped, bind } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";
import { onSwipeLeft } from "../widgets/swipe";
import "../themes/products.css";

export default function ProductSearch({ ctrl }: { ctrl: ProductCtrl }) {
  const { configService, fields } = ctrl.app;
  const { sale_by_style, uuid_enabled } = configService.config.business;
  return (
    <Screen
      title="Consulta de Produtos"
      onSubmit={() => ctrl.doSearch()}
      action="Pesquisar"
      disabled={ctrl.validateFields()}
    >
      <div class="page" {...onSwipeLeft(() => ctrl.openSearchBarcode())}>
        <Field
          ctrl={ctrl}
          name="automationCode"
          label="Código"
          keypad={fields.productCodeType === "numeric" ? "tel" : "text"}
          maxLength={25}
          start
        />
        <Field ctrl={ctrl} name="productDescription" label="Descrição" />
        {sale_by_style === true && <Field ctrl={ctrl} name="styleCode" label="Modelo" keypad="tel" />}
        {uuid_enabled === true && <Field ctrl={ctrl} name="productId" label="Identificador único" />}
      </div>
    </Screen>
  );
}

interface FieldProps {
  ctrl: ProductCtrl;
  name: keyof ProductSearchParams;
  label: string;
  keypad?: "tel" | "text";
  maxLength?: number;
  /** The field has the focus when the screen opens. */
  start?: boolean;
}

function Field({ ctrl, name, label, keypad = "text", maxLength = 50, start = false }: FieldProps) {
  return (
    <TextField
      label={label}
      {...asTyped}
      {...bind(ctrl.productSearchParams, name)}
      takesFocus={start}
      inputMode={keypad}
      maxLength={maxLength}
      disabled={ctrl.isShut(name)}
      enterKeyHint="search"
    />
  );
}
