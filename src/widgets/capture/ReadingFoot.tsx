import type { ProductReading } from "../../capture/ProductReading";

/** The buttons that the operator can use instead of reading the next code. */
export function ReadingFoot({ ctrl }: { ctrl: ProductReading }) {
  const { partnership, reader } = ctrl;
  return (
    <div class="stack under-aim">
      {partnership ? (
        <button type="button" disabled={reader.resting} onClick={() => void ctrl.confirm()}>
          Seguir sem a próxima etiqueta
        </button>
      ) : (
        <button type="button" disabled={reader.resting} onClick={() => ctrl.typeItems()}>
          Informar Manualmente
        </button>
      )}
    </div>
  );
}
