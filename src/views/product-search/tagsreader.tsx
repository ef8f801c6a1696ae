import type { TagsReaderModal } from "../../capture/vak/TagsReaderModal";
import { Screen } from "../../widgets/Screen";

export default function TagsReader({ ctrl }: { ctrl: TagsReaderModal }) {
  const cancel = (
    <button type="button" onClick={() => ctrl.cancel()}>
      Cancelar
    </button>
  );
  const without = ctrl.readsKit ? (
    <button type="button" onClick={() => void ctrl.goOnIncomplete()}>
      Seguir sem a próxima etiqueta do kit
    </button>
  ) : (
    <button type="button" onClick={() => ctrl.typeInternalTag()}>
      Digitar Etiqueta Interna
    </button>
  );
  return (
    <div class="tags-reader">
      <Screen title={ctrl.title} before={cancel} footer={<div class="stack">{without}</div>} />
    </div>
  );
}
