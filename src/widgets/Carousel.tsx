import type { RecommendedProduct } from "../catalog/ProductService";

interface Props {
  title: string;
  products: RecommendedProduct[];
  onClick(product: RecommendedProduct): void;
}

/** A strip of products, which scrolls sideways. */
export function Carousel({ title, products, onClick }: Props) {
  return (
    <section>
      <h2>{title}</h2>
      <ul class="strip">
        {products.map((product) => (
          <li key={product.id}>
            <button type="button" onClick={() => onClick(product)}>
              <img src={product.images?.default} alt="" loading="lazy" />
              {product.name}
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
