import type { RFIDDisableTagsCtrl } from "../../../../capture/RFIDDisableTagsCtrl";
import { formatMoney } from "../../../../foundation/money";
import { PowerSlider } from "../../../../widgets/capture/PowerSlider";
import { TaggedRow } from "../../../../widgets/capture/TaggedRow";
import { LongList } from "../../../../widgets/LongList";
import { Screen } from "../../../../widgets/Screen";

export default function RFIDDisableTags({ ctrl }: { ctrl: RFIDDisableTagsCtrl }) {
  const { allDone, app, deactivationMap, inProgress, items, power, session } = ctrl;
  const footer = (
    <div class="bar">
      <button type="button" disabled={inProgress || allDone} onClick={() => ctrl.readAgain()}>
        Reler Itens
      </button>
      <button type="submit" disabled={!ctrl.canFinish} onClick={() => ctrl.finish()}>
        Finalizar
      </button>
    </div>
  );
  return (
    <Screen title="Desativação RFID" footer={footer}>
      <PowerSlider power={power} disabled={!inProgress || session.triggerPressed} />
      <LongList
        items={items}
        row={(line) => (
          <TaggedRow
            app={app}
            line={line}
            status={deactivationMap.get(line.epcTag ?? "")}
            isWriting={inProgress}
          >
            <span class="amount">
              <strong>{formatMoney(line.totalExhib)}</strong>
            </span>
          </TaggedRow>
        )}
      />
    </Screen>
  );
}
