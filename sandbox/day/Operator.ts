import { loadView } from "../../src/page";
import type { SoldSale } from "../backOffice/sales";
import { configureTerminal } from "../configure";
import { settled } from "../devices/handClock";
import type { Dice } from "../dice";
import type { World } from "../world";
import { knownAnswer } from "./knowledge";
import { type Control, look, type Sight } from "./sight";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** He was told no, or does not find what he needs: he does something else. */
export class GivesUp extends Error {}
/** The app ended in the middle of his work. */
export class AppDied extends Error {}

/** Stands at the foot of most screens, also while the app is at work. */
const always = /^(Fiscal|Cliente|Vendedor|Carrinho|Favoritos)/;
/** Leads away from what he is doing. */
const elsewhere = /^(Menu|Fiscal|Cliente|Vendedor|Carrinho|Favoritos|Configurações|Alterar senha|Sair)/;
const onwards =
  /^(OK|Sim|Confirmar|Seguir|Próximo|Avançar|Pagar|Selecionar|Finalizar|Utilizar|Continuar|Pesquisar|Autorizar|Entrar|Realizar|Resgatar)/i;
const back = /^(Cancelar Pagamentos|Voltar|Opções|Remover|Fechar)/i;

/** Somebody who works with what the screen shows, and answers whatever it asks. */
export class Operator {
  /** All that he did and read. */
  readonly story: string[] = [];
  /** What the customer has with him, who brings something back. */
  receipt: SoldSale | undefined;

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
    this.tell(text === undefined ? `taps "${control.name}"` : `writes "${text}" into "${control.name}"`);
    this.world.device.emit("activity");
    control.use(text);
    // Some fingers are impatient.
    if (control.kind === "button" && this.dice.random(10) === 0) control.use();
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
  async reach<T>(wanted: (sight: Sight) => T | undefined, what: string, patience = 12): Promise<T> {
    const refusals: string[] = [];
    for (let tries = 0; tries < patience; tries++) {
      const sight = await this.see();
      const found = wanted(sight);
      if (found !== undefined) return found;
      if (/^Erro/.test(sight.text)) refusals.push(sight.text);
      // Told the same again and again, nobody insists.
      if (refusals.filter((text) => text === sight.text).length > 2) throw new GivesUp(sight.text);
      this.answer(sight);
    }
    throw new GivesUp(what);
  }

  /** Somehow: writes what he knows, and taps what leads on, or anything. */
  answer(sight: Sight, wanted = onwards): void {
    const { dice } = this;
    this.read(sight);
    for (const field of sight.controls) {
      const known =
        field.kind === "field" &&
        !/[1-9a-z]/i.test(field.value.replace("R$", "")) &&
        knownAnswer(field, this);
      if (!known) continue;
      this.use(field, known);
      return;
    }
    const boxes = sight.controls.filter(({ kind }) => kind === "box");
    const others = sight.controls.filter(({ kind, name }) => kind !== "field" && !elsewhere.test(name));
    const isToTick = boxes.length > 0 && !boxes.some(({ value }) => value === "true");
    const on = isToTick ? boxes : others.filter(({ name }) => wanted.test(name));
    // Some popups have no other button than one that leads away.
    const control = dice.pick(on.length && dice.random(4) ? on : others) ?? sight.controls[0];
    if (control) this.use(control, control.kind === "choice" ? dice.pick(control.options) : undefined);
  }

  private read({ text }: Sight): void {
    const words = text.replace(/\s+/g, " ").trim().slice(0, 200);
    if (!this.story.slice(-3).some((told) => told.endsWith(words))) this.tell(`reads: ${words}`);
  }

  /** Back to where the next sale begins, whatever he was doing. Nobody gets stuck. */
  async goHome(): Promise<void> {
    for (let tries = 0; tries < 80; tries++) {
      const sight = await this.see();
      const [cart, menu] = [find(sight, "Carrinho"), find(sight, "Menu")];
      const next = find(sight, "Nova Venda") ?? find(sight, "Nova venda");
      if (find(sight, "Usuário") && !find(sight, "Autorizar")) this.signIn(sight);
      else if (next) {
        this.use(next);
        const yes = find(await this.see(), "OK");
        if (yes) this.use(yes);
        if (find(await this.see(), "Informar Manualmente") && this.isSaleEmpty) return;
      } else if (menu) this.use(menu);
      // While an order is in the sale, only the cart leads away from it.
      else if (cart && this.dice.random(2)) this.use(cart);
      else this.answer(sight, back);
    }
    const { controls, text } = look(this.world.app);
    throw new Error(`No way to the next sale: "${text}" ${controls.map(({ name }) => name)}`);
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
