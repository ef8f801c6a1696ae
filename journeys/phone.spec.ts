import { books, button, expect, identify, openCart, test } from "./fixtures";

test("a QR code that the customer leaves is given up, and the next one pays the sale", async ({
  page,
  world,
}) => {
  const { phone } = world.backOffice.data;
  phone.isInHand = true;
  await openCart(page, "1001");
  await button(page, "Pagar").tap();
  await button(page, "QR Quor").tap();
  await expect(page.getByAltText("Código QR")).toBeInViewport({ ratio: 1 });
  await button(page, "Voltar").tap();
  await expect(page.getByText("Formas de pagamento")).toBeVisible();
  await expect.poll(() => phone.payments.at(-1)?.state).toBe("closed");

  phone.isInHand = false;
  await button(page, "QR Quor").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["e-wallet 49.9 confirmed"]);
});

test("a link that expires costs nothing, and the next one is paid", async ({ page, world }) => {
  const { phone } = world.backOffice.data;
  phone.isInHand = true;
  await openCart(page, "1001");
  await identify(page);
  const sendLink = async () => {
    await button(page, "Link de Pagamento").tap();
    await expect(page.getByText("Gerando o Link de Pagamento...")).toBeVisible();
    await expect(button(page, "Copiar link")).toBeHidden();
    await page.clock.runFor(4000);
    await expect(page.getByText("Aguardando pagamento...")).toBeVisible();
  };

  await button(page, "Pagar").tap();
  await sendLink();
  const answer = (state: string) =>
    page.request.post(`/sandbox/phone/${phone.payments.at(-1)?.id}`, { form: { state } });
  await answer("expired");
  await page.clock.runFor(10_000);
  await expect(page.getByText("Link de pagamento inativo ou expirado.")).toBeVisible();
  await button(page, "OK").tap();

  await sendLink();
  await answer("paid");
  await page.clock.runFor(10_000);
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["paymentlink 49.9 confirmed"]);
});
