import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal } from "../calls";
import type { StockedProduct } from "../products";

/** Details for a product's page: pictures, long texts and other products. */
export function showcase(routes: Routes, office: BackOffice): void {
  const find = (code: string | undefined) =>
    office.data.products.find(({ productCode, automationCode }) =>
      [productCode, automationCode].includes(code),
    );

  routes.get("/v1/products/details", (call) => {
    const code = call.req.query("productCode");
    const product = find(code);
    if (!product) return refusal(call, 404, `Produto ${code} não encontrado.`);
    return call.json({
      details: `<p><b>${product.productDescription}</b></p><p>Troca em até 30 dias, com a etiqueta.</p>`,
      fullDetails: `<ul><li>Código ${code}</li><li>EAN ${product.automationCode}</li></ul>`,
    });
  });

  routes.post("/v1/products-recommendations", (call) => {
    const place = (from: number) => ({
      displays: [
        {
          recommendations: office.data.products.slice(from, from + call.var.body.size).map((product) => ({
            id: product.productCode,
            name: product.productDescription,
            images: { default: `/quor-webservices/v1/images/products/code/${product.productCode}/0` },
          })),
        },
      ],
    });
    return call.json({ top: [place(0), place(4)], middle: [place(8)] });
  });

  routes.get("/v1/media/products/code/:code", (call) => {
    const { code } = call.req.param();
    const mediaDetails = ["frente", "verso"].map((side) => ({
      url: `${code}/${side}`,
      mimeType: "image/svg+xml",
      absoluteUrl: false,
    }));
    return call.json({ mediaDetails: find(code) ? mediaDetails : [] });
  });

  const show = (call: Call) => {
    const product = find(call.req.param("code"));
    if (!product) return call.body(null, 404);
    const headers = { "Content-Type": "image/svg+xml", "Content-Security-Policy": "sandbox" };
    return call.body(picture(product, call.req.param("name")), 200, headers);
  };
  routes.get("/v1/media/products/code/:code/:name", show);
  routes.get("/v1/images/products/:kind/:code/:name", show);
}

/** A coloured card with the product's initial. */
function picture({ productCode, productDescription }: StockedProduct, name = ""): string {
  const hue = (Number(productCode) * 47) % 360;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120" width="480" height="480">
  <rect width="120" height="120" fill="hsl(${hue} 55% ${name === "verso" ? 35 : 50}%)"/>
  <text x="60" y="82" font-size="64" font-family="sans-serif" text-anchor="middle" fill="#fff">${productDescription[0]}</text>
</svg>`;
}
