import { Star } from "lucide-preact";
import type { App } from "../app";
import type { SaleInfo } from "../catalog/SaleInfo";

interface Props {
  app: App;
  product: SaleInfo;
  onClick(): void;
}

/** Shows and changes whether the product is a favourite. Hidden where the store has no favourites. */
export function FavoriteStar({ app: { favoriteService }, product, onClick }: Props) {
  if (!favoriteService.isEnabled()) return null;
  const isFavorite = favoriteService.isFavorite(product);
  return (
    <button
      type="button"
      aria-label={isFavorite ? "Remover dos favoritos" : "Adicionar aos favoritos"}
      onClick={onClick}
    >
      <Star fill={isFavorite ? "currentColor" : "none"} />
    </button>
  );
}
