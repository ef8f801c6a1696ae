import type { CustomerChoice } from "../../customer/CustomerChoice";
import { ItemList } from "../../widgets/ItemList";

export default function CustomerList({ ctrl }: { ctrl: CustomerChoice }) {
  return <ItemList items={ctrl.items} itemTemplate="CUSTOMER" onItemClick={(item) => ctrl.choose(item)} />;
}
