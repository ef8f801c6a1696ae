import { Mail, Printer, RefreshCw, Star } from "lucide-preact";
import { type ComponentChild, render } from "preact";
import { App } from "../src/app";
import { MailRequest } from "../src/foundation/MailService";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import { withRedraw } from "../src/platform/Platform";
import { redrawOnce } from "../src/redraw";
import type { View } from "../src/shell/Screens";
import { text } from "../src/shell/text";
import "../src/themes/look.css";
import { Accordion } from "../src/widgets/Accordion";
import { Badge } from "../src/widgets/Badge";
import { ButtonFloat } from "../src/widgets/ButtonFloat";
import { Carousel } from "../src/widgets/Carousel";
import { DocumentSlides } from "../src/widgets/DocumentSlides";
import { EmailAutoComplete } from "../src/widgets/EmailAutoComplete";
import { EmailEntry } from "../src/widgets/EmailEntry";
import { EmailFloatButton } from "../src/widgets/EmailFloatButton";
import { ItemList } from "../src/widgets/ItemList";
import { Layers } from "../src/widgets/Layers";
import { Loading } from "../src/widgets/Loading";
import { PaginationControls } from "../src/widgets/PaginationControls";
import { Pdf } from "../src/widgets/Pdf";
import { QoCampoMoeda } from "../src/widgets/QoCampoMoeda";
import { QoCampoPorcentagem } from "../src/widgets/QoCampoPorcentagem";
import { QrCode } from "../src/widgets/QrCode";
import { RestartFloatButton } from "../src/widgets/RestartFloatButton";
import { Screen } from "../src/widgets/Screen";
import { SwipeRow } from "../src/widgets/SwipeRow";

const views = import.meta.glob<View>("../src/views/*.tsx", { import: "default" });
const redraw = redrawOnce(() => render(<Gallery />, document.body));
const app = new App(withRedraw(await browserPlatform(), redraw));
app.screens.onFetched = redraw;
app.screens.loadView = (name) => views[`../src/${name}.tsx`]!();
app.configService.config.business.email_autocomplete_domain_list = ["gmail.com", "hotmail.com", "uol.com.br"];
const { alertService, busy, snackbar, toasts } = app;

const lorem = "O servidor não respondeu dentro do tempo esperado. Verifique a conexão do equipamento. ";
const forever = new Promise<never>(() => {});
const coupons = [
  { barcode: "7891000315507", value: "R$ 10,00" },
  { barcode: "7891000053508", value: "R$ 5,00" },
];

/** What opens over the screen: a tap shows it. */
const layers: Record<string, () => unknown> = {
  info: () => alertService.info("Senha atualizada!"),
  longo: () => alertService.error(lorem.repeat(15)),
  confirm: () => alertService.confirm("Deseja cancelar a venda atual e iniciar nova?"),
  negrito: () =>
    alertService.confirm(text`Deseja remover o Cupom: <b>${"<7891000315507>"}</b>?`, 0, undefined, "Incluir itens", "Ignorar itens"),
  prompt: () => alertService.prompt("Telefone do cliente", "(00) 00000-0000", "tel"),
  numerico: () => alertService.showNumericPopup("Cupons de troca", "Informe a quantidade"),
  lista: () =>
    alertService.showAlertList(
      "Cupons",
      coupons,
      [{ title: "Código", field: "barcode" }, { title: "Valor", field: "value" }],
      (coupon) => coupons.splice(coupons.indexOf(coupon), 1),
    ),
  sucesso: () => alertService.expirablePopup("views/animatedfeedback", { type: "success", description: "Pagamento autorizado" }),
  falha: () => alertService.expirablePopup("views/animatedfeedback", { type: "error", description: "Cartão recusado" }),
  pilha: () => { alertService.info("Este aviso fica por baixo."); return alertService.warn("Este é o mais novo."); },
  aguarde: () => busy.during("Por favor, aguarde...", forever),
  aguardelongo: () => busy.during("Enviando comprovantes para três destinatários, por favor, aguarde...", forever),
  toast: () => toasts.info("Pré-login", "Este equipamento é de uso exclusivo da loja. ".repeat(3)),
  snackbar: () => snackbar.show({ message: "Vale 000123 no valor de R$ 35,90", buttonName: "Ok", time: "LONG" }),
};

const entry = new EmailEntry(app);
const page = { pageNumber: 5, totalPages: 10, pageSize: 20, totalCount: 200 };
const values = { amount: 1234.56 as number | null, none: null as number | null, percentage: 15 };
const customers = [
  { name: "Maria Aparecida de Souza", email: "maria.aparecida@uol.com.br", selected: true },
  { name: "José Carlos", email: "jose@gmail.com", selected: false },
];
const mails = ["maria.aparecida.de.souza.oliveira@empresamuitogrande.com.br"];
const pdf = { type: "PDF" as const, data: new TextEncoder().encode(samplePdf()) };
const broken = { type: "PDF" as const, data: new Uint8Array([1, 2, 3]) };
const documents = [pdf, { ...pdf, printed: true }, { type: "DUMMY" as const }, broken, { type: "NEW_ORDER" as const }];
const picture = "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' width='120' height='90'%3E%3Crect width='120' height='90' rx='8' fill='%23c5d2e2'/%3E%3C/svg%3E";
const products = ["Tênis de corrida", "Camiseta de algodão", "Meia"].map((name) => ({ id: name, name, images: { default: picture } }));
const covenants = Array.from({ length: 5 }, (_, index) => ({ description: `Convênio ${index + 1}` }));

/** The widgets, each in its states. */
const widgets: Record<string, () => ComponentChild> = {
  campos: () => (
    <>
      <label>Valor<QoCampoMoeda label="Valor" model={values.amount} onModel={(value) => { values.amount = value; }} valormax={5000} /></label>
      <label>Preço novo<QoCampoMoeda label="Preço novo" model={values.none} onModel={(value) => { values.none = value; }} /></label>
      <label>Somente leitura<QoCampoMoeda label="Somente leitura" model={99.9} somenteleitura /></label>
      <label>Desconto<QoCampoPorcentagem label="Desconto" model={values.percentage} onModel={(value) => { values.percentage = value; }} /></label>
      <label>E-mail<EmailAutoComplete entry={entry} required /></label>
      <p>{entry.defaultEmail ?? "Nenhum e-mail"}</p>
    </>
  ),
  listas: () => (
    <>
      <ItemList items={customers} itemTemplate="CUSTOMER" onItemClick={(chosen) => { for (const each of customers) each.selected = each === chosen; }} />
      <ItemList items={[{ code: "Item com remoção" }]} itemProperty="code" deletable onItemClick={() => {}} onDelete={() => {}} />
      <SwipeRow actions={<button type="button">Remover</button>}>Deslize para a esquerda</SwipeRow>
      <PaginationControls metaData={page} onPageChange={() => {}} />
    </>
  ),
  secoes: () => (
    <>
      <Accordion title="Condições Especiais" iconTitle={Star} expanded><p>Leve 3, pague 2.</p></Accordion>
      <Accordion title="Meus Convênios" list={covenants} itemToggle onClick={() => {}} />
      <Accordion title="Todos" list={covenants} onClick={() => {}} onInfinite={covenants.length < 40 ? () => { for (let more = 0; more < 5; more++) covenants.push({ description: `Convênio ${covenants.length + 1}` }); } : undefined} />
      <Carousel app={app} title="Mais Vendidos" products={products} />
    </>
  ),
  botoes: () => (
    <>
      <p>Carrinho <Badge value={3} animate /> <Badge value={128} /> <Badge value={0} /></p>
      <ButtonFloat icon={Printer} label="Imprimir" onClick={() => {}} right="1rem" bottom="6rem" />
      <ButtonFloat icon={RefreshCw} label="Nova venda" onClick={() => {}} right="1rem" bottom="11rem" disabled />
      <EmailFloatButton app={app} visible mails={mails} initSendRequest={() => new MailRequest()} icon={Mail} />{" "}
      <RestartFloatButton app={app} visible onResult={(answer) => answer.catch(() => {})} />
    </>
  ),
  documentos: () => (
    <>
      <DocumentSlides app={app} documents={documents} onClick={() => toasts.info("Toque", "Abrir documento")} onHold={() => toasts.info("Toque longo", "Imprimir")} />
      <QrCode data="00020126580014br.gov.bcb.pix" width={200} height={200} />
      <Pdf app={app} pdf={pdf} fullscreen />
    </>
  ),
  espera: () => <Loading text="Consultando..." />,
};

function Gallery() {
  const { searchParams } = new URL(location.href);
  const shown = location.hash.slice(1);
  document.body.className = searchParams.get("tema") ?? "Quor";
  const widget = widgets[shown];
  return (
    <>
      <Screen title={widget ? shown : "Galeria"} footer={<button type="submit">Continuar</button>}>
        {widget ? widget() : (
          <>
            {Object.keys(widgets).map((name) => <a key={name} href={`#${name}`}>{name} </a>)}
            <ul class="rows">
              {Object.entries(layers).map(([name, show]) => (
                <li key={name}><button type="button" onClick={show}>{name}</button></li>
              ))}
            </ul>
          </>
        )}
      </Screen>
      <Layers app={app} />
    </>
  );
}

function samplePdf(): string {
  const drawing = "BT /F 18 Tf 20 360 Td (Cupom fiscal) Tj 0 -30 Td (Total R$ 35,90) Tj ET";
  return `%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 220 400]/Contents 4 0 R/Resources<</Font<</F<</Type/Font/Subtype/Type1/BaseFont/Courier>>>>>>>>endobj
4 0 obj<</Length ${drawing.length}>>stream
${drawing}
endstream endobj
trailer<</Root 1 0 R>>`;
}

window.addEventListener("hashchange", redraw);
redraw();
layers[location.hash.slice(1)]?.();
