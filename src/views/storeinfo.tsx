import type { StoreInfo } from "../catalog/ProductService";
import { formatZipCode } from "../foundation/documents";
import { Facts } from "../widgets/Facts";
import { Screen } from "../widgets/Screen";
import { storeMapAddrress } from "../widgets/storeMap";

interface Props {
  ctrl: { store: StoreInfo; close(): void };
}

export default function StoreInfoWindow({ ctrl: { store, close } }: Props) {
  const { city, neighborhood, postalCode, state, streetAddress, streetNumber } = store.address ?? {};
  return (
    <Screen title="Dados da Loja" onClose={close}>
      <Facts
        facts={{
          "Número:": store.number,
          "Loja:": store.name,
          "Rua:": [streetAddress, streetNumber].filter(Boolean).join(", "),
          "Bairro:": neighborhood,
          "Cidade:": city,
          "Estado:": state,
          "CEP:": postalCode && formatZipCode(postalCode),
        }}
      />
      <iframe class="map" src={storeMapAddrress(store)} title="Mapa da loja" />
    </Screen>
  );
}
