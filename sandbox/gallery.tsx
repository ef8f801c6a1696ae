import { ArrowLeft, Palette } from "lucide-preact";
import { render } from "preact";
import { App } from "../src/app";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import { type Platform, withRedraw } from "../src/platform/Platform";
import { redrawOnce } from "../src/redraw";
import type { View } from "../src/shell/Screens";
import "../src/themes/look.css";
import { Layers } from "../src/widgets/page/Layers";
import { PassingNote } from "../src/widgets/page/PassingNote";
import { AboveFoot, Screen } from "../src/widgets/Screen";
import { popupsOf } from "./gallery/popups";
import { type Pages, widgetsOf } from "./gallery/widgets";

const views = import.meta.glob<View>("../src/views/*.tsx", { import: "default" });
const themes = ["Quor", "Noturno"];

browserPlatform().then(openGallery);

/** Shows every popup and widget of the app in all its states. An address that ends in #Campos opens that page. */
function openGallery(platform: Platform): void {
  const redraw = redrawOnce(() => {
    document.body.className = app.fields.selectedTheme;
    render(<Gallery app={app} pages={pages} />, document.body);
  });
  const app = new App(withRedraw(platform, redraw));
  app.configService.config.business.email_autocomplete_domain_list = [
    "gmail.com",
    "hotmail.com",
    "uol.com.br",
  ];
  app.screens.loadView = async (name) => (await views[`../src/${name}.tsx`]?.()) as View;

  const popups = Object.entries(popupsOf(app));
  const pages: Pages = {
    ...widgetsOf(app),
    Popups: () => (
      <div class="stack">
        {popups.map(([name, show]) => (
          <button type="button" key={name} onClick={show}>
            {name}
          </button>
        ))}
      </div>
    ),
  };
  window.addEventListener("hashchange", redraw);
  redraw();
}

function Gallery({ app, pages }: { app: App; pages: Pages }) {
  const { fields } = app;
  const name = decodeURIComponent(location.hash.slice(1));
  const page = pages[name];
  const changeTheme = () => {
    fields.selectedTheme = themes.find((theme) => theme !== fields.selectedTheme) ?? "";
  };
  return (
    <>
      <AboveFoot.Provider value={<PassingNote app={app} />}>
        <Screen
          title={page ? name : "Galeria"}
          before={
            page && (
              <button type="button" aria-label="Voltar" onClick={() => history.back()}>
                <ArrowLeft />
              </button>
            )
          }
          after={
            <button type="button" aria-label="Mudar tema" onClick={changeTheme}>
              <Palette />
            </button>
          }
          footer={page && <button type="submit">Continuar</button>}
        >
          {page ? page() : <Contents names={Object.keys(pages)} />}
        </Screen>
      </AboveFoot.Provider>
      <Layers app={app} />
    </>
  );
}

function Contents({ names }: { names: string[] }) {
  return (
    <ul class="rows">
      {names.map((name) => (
        <li key={name}>
          <a href={`#${name}`}>{name}</a>
        </li>
      ))}
    </ul>
  );
}
