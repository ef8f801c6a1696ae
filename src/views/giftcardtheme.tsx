import type { GiftCardThemeCtrl } from "../tender/giftcard/GiftCardThemeCtrl";
import { Screen } from "../widgets/Screen";

export default function GiftCardTheme({ ctrl }: { ctrl: GiftCardThemeCtrl }) {
  const { isReady, layouts, page } = ctrl;
  return (
    <Screen title="Cartão Presente" onSubmit={() => ctrl.next()} action="Próximo" disabled={!layouts.length}>
      <h2>Escolha um tema para o seu cartão</h2>
      <ul
        class="strip themes"
        style={{ visibility: isReady ? "visible" : "hidden" }}
        onScroll={({ currentTarget: strip }) => {
          ctrl.page = Math.round((strip.scrollLeft / strip.scrollWidth) * layouts.length);
        }}
      >
        {layouts.map((layout, place) => (
          <li key={layout}>
            <button
              type="button"
              aria-label={`Tema ${place + 1}`}
              aria-pressed={place === page}
              onClick={({ currentTarget }) =>
                currentTarget.scrollIntoView({ behavior: "smooth", block: "nearest", inline: "start" })
              }
            >
              <img
                src={layout.url}
                alt=""
                onLoad={() => ctrl.finish(layout)}
                onError={() => ctrl.finish(layout)}
              />
            </button>
          </li>
        ))}
      </ul>
      {isReady && layouts.length > 0 && (
        <p>
          {page + 1} de {layouts.length}
        </p>
      )}
    </Screen>
  );
}
