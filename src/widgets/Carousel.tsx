import type { App } from "../app";

interface Props {
  app: App;
  title: string;
  products: { id: string; name: string; images: { default: string } }[];
}

/** A strip of products that leads to their details. */
export function Carousel({ app, title, products }: Props) {
  return (
    <section>
      <h2>{title}</h2>
      <ul class="strip">
        {products.map((product) => (
          <li key={product.id}>
            <button
              type="button"
              onClick={() => app.utilService.navigate("calderine.productdetail", { productDetail: product })}
            >
              <img src={product.images.default} alt="" loading="lazy" />
              {product.name}
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
