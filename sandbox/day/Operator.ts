import { loadView } from "../../src/page";
import type { SoldSale } from "../backOffice/sales";
import { configureTerminal } from "../configure";
import { settled } from "../devices/handClock";
import type { Dice } from "../dice";
import type { World } from "../world";
import { knownAnswer, knownCode } from "./knowledge";
import { centsOf, undoByHand, wrongChange } from "./money";
import { type Control, look, type Sight } from "./sight";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** He was told no, or does not find what he needs: he does something else. */
export class GivesUp extends Error {}
/** He leaves everything as it stands. */
export class ChangesMind extends Error {}
/** The app ended in the middle of his work. */
export class AppDied extends Error {}

/** Stands at the foot of most screens, also while the app is at work. */
const always = /^(Fiscal|Cliente|Vendedor|Carrinho|Favoritos)/;
/** Leads away from what he is doing. */
const elsewhere = /^(Menu|Fiscal|Cliente|Vendedor|Carrinho|Favoritos|Configurações|Alterar senha|Sair)/;
const onwards =
  /^(OK|Sim|Não|Confirmar|Seguir|Próximo|Avançar|Pagar|Selecionar|Finalizar|Utilizar|Continuar|Pesquisar|Autorizar|Entrar|Realizar|Resgatar|Bipar|Ativar)/i;
/** The app, or the customer on his phone. */
const atWork = /Aguard|Gerando|Verificando|Enviando|enviado|celular para o QR/;
const givingUp = /^(Cancelar|Voltar|Remover|Fechar|Limpar)/i;
const back = /^(Cancelar Pagamentos|Voltar|Opções|Remover|Fechar)/i;

/** Somebody who works with what the screen shows, and answers whatever it asks. */
export class Operator {
  /** All that he did and read. */
  readonly story: string[] = [];
  /** What the customer has with him, who brings something back. */
  receipt: SoldSale | undefined;
  /** What he tapped already, by what stood there: he tries something else first. */
  private readonly tried = new Set<string>();

  /** Cents that a customer would have handed over, at each tap that takes cash. */
  private cash: number[] = [];
  /** What he read, and knows to be wrong. */
  readonly complaints: string[] = [];

  /** So many more taps, and he has something else in mind. */
  patience = Number.POSITIVE_INFINITY;
  /** What goes wrong as soon as money is taken. */
  strike = () => {};

  constructor(
    readonly world: World,
    readonly dice: Dice,
  ) {}

  tell(what: string): void {
    this.story.push(`${this.world.clock.now().toLocaleTimeString("pt-BR")} ${what}`);
  }

  /** Starts the app, as after every restart of the device. */
  async open(): Promise<void> {
    const { app } = this.world;
    app.screens.loadView = loadView;
    void app.startUp.run();
    while (!app.paymentProcessor.isInitialized()) await settled();
    if (!app.configService.isConfigurationLoaded()) await configureTerminal(app, "http://retaguarda:8080");
  }

  /** What he sees once he can do something. */
  async see(): Promise<Sight> {
    const { app, clock, life } = this.world;
    for (let waited = 0; waited < 15 * MINUTE; waited += 2 * SECOND) {
      if (life.over) throw new AppDied();
      await clock.advance(2 * SECOND);
      const sight = look(app);
      if (sight.controls.some(({ name }) => !always.test(name))) return sight;
    }
    throw new Error(`Nothing can be touched any more: "${look(app).text}"`);
  }

  use(control: Control, text?: string): void {
    if (this.patience-- <= 0) throw new ChangesMind();
    // Some fingers are impatient.
    const isTwice = control.kind === "button" && this.dice.random(10) === 0;
    const taps = isTwice ? "taps twice" : "taps";
    this.tell(text === undefined ? `${taps} "${control.name}"` : `writes "${text}" into "${control.name}"`);
    this.world.device.emit("activity");
    // Whoever signs in on a wrong day sells under its numbers: only the back office could tell.
    if (control.name === "Entrar") this.world.clockError = 0;
    const said = /^(Dinheiro|OK|Sim)$/.test(control.name) ? this.afterMoney(control) : control;
    said.use(text);
    if (isTwice) said.use();
  }

  /** Where money changes hands outside the app, he sees to that first. What he can't do he does not confirm. */
  private afterMoney(control: Control): Control {
    const sight = look(this.world.app);
    if (control.name === "Dinheiro") this.cash.push(centsOf(find(sight, "A pagar")?.value));
    else if (!undoByHand(this.world, sight, this.receipt)) return find(sight, "Não") ?? control;
    return control;
  }

  /** Does these things one after another: taps what has this name, or writes into it. What comes between is answered. */
  async go(...steps: (string | [field: string, text: string])[]): Promise<void> {
    for (const step of steps) {
      const [name, text] = typeof step === "string" ? [step] : step;
      const control = await this.reach((sight) => find(sight, name), name);
      this.use(control, text);
    }
  }

  /** Answers what the app asks until this is in sight. */
  async reach<T>(
    wanted: (sight: Sight) => T | undefined,
    what: string,
    patience = 12,
    ways = onwards,
  ): Promise<T> {
    const refusals: string[] = [];
    for (let tries = 0; tries < patience; tries++) {
      if (ways === onwards && this.dice.random(30) === 0) await this.lookElsewhere();
      const sight = await this.see();
      const found = wanted(sight);
      if (found !== undefined) return found;
      if (/^Erro/.test(sight.text)) refusals.push(sight.text);
      // Told the same again and again, nobody insists.
      if (refusals.filter((text) => text === sight.text).length > 2) throw new GivesUp(sight.text);
      this.answer(sight, ways);
    }
    throw new GivesUp(what);
  }

  /** Opens the menu or the cart in the middle of something, and mostly comes back. */
  private async lookElsewhere(): Promise<void> {
    const { dice } = this;
    // Something is open that has to be answered first.
    if (!find(await this.see(), "Menu")) return;
    for (const door of dice.pick([["Menu", "Fechar menu"], ["Menu", "Carrinho"], ["Carrinho"]])) {
      const control = find(await this.see(), door);
      if (control) this.use(control);
    }
    const back = find(await this.see(), "voltar");
    if (back && dice.random(4)) this.use(back);
  }

  /** From here the next thing begins, with all that is in the sale; sometimes somebody else does it. */
  async turnAway(): Promise<void> {
    this.clearHead();
    await this.reach((sight) => find(sight, "Menu"), "the menu", 40, back);
    if (this.dice.random(3)) return;
    await this.go("Menu", "Sair", "OK");
    this.signIn(await this.reach((sight) => (find(sight, "Usuário") ? sight : undefined), "the sign-in"));
  }

  /** Somehow: writes or shows what he knows, and taps what leads on, or anything. */
  answer(sight: Sight, wanted = onwards): void {
    const { dice } = this;
    this.read(sight);
    if (wanted === onwards) {
      if (atWork.test(sight.text) && dice.random(8)) return;
      if (dice.random(4) && this.showCode(sight)) return;
    }
    // Who wants to leave does not always fill in what is asked first.
    const fields = wanted === onwards || dice.random(2) ? sight.controls : [];
    for (const field of fields) {
      const known =
        field.kind === "field" &&
        !/[1-9a-z]/i.test(field.value.replace("R$", "")) &&
        knownAnswer(field, this);
      if (!known) continue;
      this.use(field, known);
      return;
    }
    const boxes = sight.controls.filter(({ kind }) => kind === "box");
    const all = sight.controls.filter(({ kind, name }) => kind !== "field" && !elsewhere.test(name));
    const untried = all.filter(({ name }) => !this.tried.has(name + sight.text));
    const others = untried.length ? untried : all;
    const isToTick = boxes.length > 0 && !boxes.some(({ value }) => value === "true");
    const on = isToTick ? boxes : others.filter(({ name }) => wanted.test(name));
    const ahead = others.filter(({ name }) => !givingUp.test(name));
    const choice = [on, ahead].find((each) => each.length && dice.random(4)) ?? others;
    // Some popups have no other button than one that leads away.
    const control = dice.pick(choice) ?? sight.controls[0];
    if (!control) return;
    this.tried.add(control.name + sight.text);
    this.use(control, control.kind === "choice" ? dice.pick(control.options) : undefined);
  }

  /** Before the camera, the scanner or the sled, if one of them reads here. */
  private showCode({ text }: Sight): boolean {
    const { camera, ct60, scanner, sled } = this.world;
    const code = knownCode(text, this);
    const isReading = camera.options || ct60.listens || scanner.listens || /gatilho/.test(text);
    if (this.tried.has(code + text) || !isReading) return false;
    this.tried.add(code + text);
    if (sled.reader === "SLED_RFID") this.readTags();
    else {
      this.tell(`shows the code ${code}`);
      if (camera.options) camera.hold(code);
      for (const reader of [ct60, scanner]) reader.read(code);
      sled.scan(code);
    }
    return true;
  }

  /** Of the goods that are near. */
  readTags(): void {
    const { clock, sled } = this.world;
    this.tell("reads tags");
    sled.press();
    clock.after(SECOND, () => sled.release());
  }

  private read({ text }: Sight): void {
    const words = text.replace(/\s+/g, " ").trim().slice(0, 200);
    if (!this.story.slice(-3).some((told) => told.endsWith(words))) this.tell(`reads: ${words}`);
  }

  /** On the last screen of a sale. */
  checkChange(sight: Sight): void {
    this.complaints.push(...wrongChange(this.world, sight, this.cash));
  }

  /** Back to where the next sale begins, whatever he was doing. Nobody gets stuck. */
  async goHome(): Promise<void> {
    this.clearHead();
    for (let tries = 0; tries < 80; tries++) {
      const sight = await this.see();
      const [cart, menu] = [find(sight, "Carrinho"), find(sight, "Menu")];
      const next = find(sight, "Nova Venda") ?? find(sight, "Nova venda");
      if (find(sight, "Usuário") && !find(sight, "Cancelar")) this.signIn(sight);
      else if (next) {
        this.use(next);
        const yes = find(await this.see(), "OK");
        if (yes) this.use(yes);
        if (find(await this.see(), "Menu") && this.isSaleEmpty) return;
      } else if (menu) this.use(menu);
      // While an order is in the sale, only the cart leads away from it.
      else if (cart && this.dice.random(2)) this.use(cart);
      else this.answer(sight, back);
    }
    const { controls, text } = look(this.world.app);
    throw new Error(`No way to the next sale: "${text}" ${controls.map(({ name }) => name)}`);
  }

  private clearHead(): void {
    this.tried.clear();
    this.cash = [];
    this.patience = Number.POSITIVE_INFINITY;
  }

  private get isSaleEmpty(): boolean {
    const { fiscalItems, salePayments, serviceItems } = this.world.app.cartService.cart;
    return !fiscalItems.length && !serviceItems.length && !salePayments.length;
  }

  private signIn(sight: Sight): void {
    find(sight, "Usuário")?.use(this.dice.random(3) ? "supervisor" : "operador");
    find(sight, "Senha")?.use("1234");
    const enter = find(look(this.world.app), "Entrar");
    if (enter) this.use(enter);
  }
}

export function find({ controls }: Sight, name: string): Control | undefined {
  return controls.find((each) => each.name === name) ?? controls.find((each) => each.name.startsWith(name));
}
