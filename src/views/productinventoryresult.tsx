import type { StockWindow } from "../catalog/StockWindow";
import { MathUtils } from "../foundation/MathUtils";
import { Facts } from "../widgets/Facts";
import { productPrice } from "../widgets/productPrice";
import { Screen } from "../widgets/Screen";
import { SwipeRow } from "../widgets/SwipeRow";

export default function ProductInventoryResult({ ctrl }: { ctrl: StockWindow }) {
  const { currentDestinationStoreNumber: destination, product, rows } = ctrl;
  return (
    <Screen title="Estoque de Produtos" onClose={() => ctrl.close()}>
      <Facts facts={{ "Produto:": product.productDescription, "Valor:": productPrice(product) }} />
      {destination && (
        <p>
          Itens adicionados para a loja <b>{destination}</b>.
        </p>
      )}
      <ul class="rows">
        {rows.map((row) => (
          <li key={row}>
            <SwipeRow
              actions={
                <button type="button" onClick={() => ctrl.openStoreInfoModal(row.store)}>
                  Detalhes Loja
                </button>
              }
            >
              <Stock ctrl={ctrl} row={row} />
            </SwipeRow>
          </li>
        ))}
      </ul>
    </Screen>
  );
}

function Stock({ ctrl, row }: { ctrl: StockWindow; row: StockWindow["rows"][number] }) {
  const { availableQuantity, quantitySold, store } = row;
  const { step } = ctrl;
  const change = (by: number) => () => {
    row.quantitySold = MathUtils.add(quantitySold, by, 3);
  };
  return (
    <div class="stock">
      <b>{store.name}</b>
      <p>
        Núm. Loja: {store.number} · Disponível: {availableQuantity}
      </p>
      <div class="bar">
        <span class="quantity">
          <button type="button" aria-label="Menos" disabled={quantitySold <= step} onClick={change(-step)}>
            −
          </button>
          <output>{quantitySold}</output>
          <button
            type="button"
            aria-label="Mais"
            disabled={quantitySold + step > availableQuantity}
            onClick={change(step)}
          >
            +
          </button>
        </span>
        <button type="submit" disabled={!ctrl.canAdd(row)} onClick={() => ctrl.addExternalItemToCart(row)}>
          Adicionar ao Carrinho
        </button>
      </div>
    </div>
  );
}
