import "../src/themes/look.css";
import { NEW_PRODUCT, offer } from "./measure";

/** The cart in hand-written HTML: the fastest possible page, to compare the app with. */
document.body.className = "Quor";
document.body.innerHTML = `
  <div class="screen shell">
    <div class="screen">
      <header><h1>Halvix Mobile</h1></header>
      <main><ul class="rows"></ul></main>
      <footer><div class="cart-actions"><button type="submit">Pagar</button></div></footer>
    </div>
    <footer><p>Total <b id="total"></b></p></footer>
  </div>`;
const list = document.querySelector("ul") as HTMLElement;
const total = document.querySelector("#total") as HTMLElement;
const money = new Intl.NumberFormat("pt-BR", { style: "currency", currency: "BRL" });
const row = document.createElement("li");
// The browser skips the lines that nobody sees.
row.style.cssText = "content-visibility: auto; contain-intrinsic-size: auto 130px";
row.innerHTML = `
  <div class="cart-row">
    <header><h2></h2><button type="button">⋮</button></header>
    <p><span>Código: <b></b></span><span>Preço: <b></b></span></p>
    <div>
      <span class="quantity">
        <button type="button">−</button><input inputmode="numeric" value="1"><button type="button">+</button>
      </span>
      <span class="amount"><strong></strong></span>
    </div>
  </div>`;

let sum = 0;

function add(name: string, code: string, price: number): void {
  const line = row.cloneNode(true) as HTMLElement;
  const texts = [name, code, money.format(price), money.format(price)];
  for (const [place, element] of line.querySelectorAll("h2, b, strong").entries())
    element.textContent = texts[place] ?? "";
  list.append(line);
  sum += price;
  total.textContent = money.format(sum);
}

offer({
  async open(lines) {
    list.replaceChildren();
    for (let line = 1; line <= lines; line++) add(`Produto ${line}`, `${line}`, 10);
    document.querySelector("main")?.scrollTo(0, 1e9);
  },
  async search() {
    return () => add(NEW_PRODUCT, "7891000100103", 49.9);
  },
  async removeLast() {
    list.lastElementChild?.remove();
  },
});
