import type { SlideDocument } from "../../src/widgets/DocumentSlides";

const drawing = "BT /F 18 Tf 20 360 Td (Cupom fiscal) Tj 0 -30 Td (Total R$ 35,90) Tj ET";
const receipt = `%PDF-1.4
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 220 400]/Contents 4 0 R/Resources<</Font<</F<</Type/Font/Subtype/Type1/BaseFont/Courier>>>>>>>>endobj
4 0 obj<</Length ${drawing.length}>>stream
${drawing}
endstream endobj
trailer<</Root 1 0 R>>`;

export const pdf: SlideDocument = { type: "PDF", data: new TextEncoder().encode(receipt) };
export const brokenPdf: SlideDocument = { type: "PDF", data: new Uint8Array([1, 2, 3]) };

const picture =
  "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' width='120' height='90'%3E%3Crect width='120' height='90' rx='8' fill='%2390a4bb'/%3E%3C/svg%3E";
export const products = ["Tênis de corrida", "Camiseta de algodão", "Meia"].map((name) => ({
  id: name,
  name,
  images: { default: picture },
}));

export const listOfCustomers = () => [
  { name: "Maria Aparecida de Souza", email: "maria.aparecida@uol.com.br", selected: true },
  { name: "José Carlos", email: "jose@gmail.com", selected: false },
];

export const listOfCovenants = (size: number) =>
  Array.from({ length: size }, (_, place) => ({ description: `Convênio da empresa ${place + 1}` }));
