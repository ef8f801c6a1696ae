import { backOrNot } from "../../../sandbox/allOrNothing";
import { transactionOf } from "../../../sandbox/backOffice/transactions";
import { finishedSale, phone } from "../../../sandbox/finishedSale";
import type { World } from "../../../sandbox/world";

/** Annuls a sale of 1.000 reais that was paid by two cards and a wallet. */
async function annul(world: World): Promise<void> {
  const { app, backOffice } = world;
  const [sold] = backOffice.data.sales;
  const sale = sold
    ? transactionOf(backOffice, sold)
    : await finishedSale(world, [phone("1")], ["QR_QUOR", 200], ["DEBIT", 500], ["CREDIT", 300]);
  const { availableFiscalItems: fiscalItems } = sale;
  if (!fiscalItems?.length) return;
  await app.screens.go("calderine.annulment", {
    op: "ANNULMENT",
    authorizer: "supervisor",
    sourceTransaction: sale,
    returnData: { fiscalItems },
    returnReason: { code: 1, description: "Defeito no produto" },
  });
}

/**
 * Checks the customer's money. With the goods back he must have all of it, once. Before that he may have only payments
 * that can't be charged again.
 */
function refundFault({ backOffice }: World): string | undefined {
  const { books, sales } = backOffice.data;
  const wallet = books.entries.filter(({ provider }) => provider === "e-wallet");
  const fromWallet = wallet.reduce((sum, { state, value }) => sum + (state === "undone" ? value : 0), 0);
  const refunds = books.entries.filter(({ state, value }) => value < 0 && state === "confirmed");
  const refunded = refunds.reduce((sum, { value }) => sum - value, 0);
  const isBack = sales.some(({ returned }) => returned);
  if (isBack && refunded + fromWallet !== 1000) return `${refunded + fromWallet} paid back for 1000`;
  if (!isBack && refunded) return `${refunded} paid back for nothing`;
  return undefined;
}

for (const provider of ["Quor", "SoftwareExpress"])
  backOrNot(`goods paid by card at ${provider}`, annul, refundFault, provider);
