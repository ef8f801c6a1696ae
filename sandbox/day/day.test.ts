import { test } from "vitest";
import { liveDay, loadScreens } from "./day";

test("a day", async () => {
  await loadScreens();
  const first = Number(process.env.SEED ?? 1);
  const counts: Record<string, number> = {};
  for (let seed = first; seed < first + Number(process.env.DAYS ?? 1); seed++) {
    const start = performance.now();
    const { story, fault, world } = await liveDay(seed, Number(process.env.DEEDS ?? 40));
    const text = fault instanceof Error ? fault.stack : String(fault);
    if (process.env.DAYS === undefined)
      console.log(story.slice(-Number(process.env.TAIL ?? 4000)).join("\n"));
    const deeds = story.filter((t) => t.includes("---")).length;
    const last = story.findLast((t) => t.includes(" --- "));
    const disaster = story
      .slice(story.lastIndexOf(last ?? ""))
      .find((t) => / \((?!expira)/.test(t) && !t.includes("reads"));
    if (process.env.DUMP)
      for (const { nsu, state, sale, orders } of world.backOffice.data.sales.slice(-Number(process.env.DUMP)))
        console.log(
          nsu,
          state,
          orders,
          sale.totalValue,
          JSON.stringify(
            sale.salePayments.map(
              ({ installments, customerPaymentVoucher, bussinessPaymentVoucher, voucherOwner, ...p }: any) =>
                p,
            ),
          ),
        );
    if (fault)
      console.log(`SEED ${seed} after ${deeds}: ${last} ${disaster?.slice(8)}: ${text?.slice(0, 500)}`);
    for (let i = 0; i < story.length; i++) {
      const name = / --- (.*)/.exec(story[i])?.[1];
      if (!name) continue;
      let end = "done";
      for (let j = i + 1; j < story.length && !story[j].includes("---"); j++)
        if (/gives up|the app dies$/.test(story[j])) end = `not: ${/gives up.*|the app dies/.exec(story[j])}`;
      counts[`${name}: ${end}`] = (counts[`${name}: ${end}`] ?? 0) + 1;
    }
  }
  console.log(Object.entries(counts).sort().join("\n"));
});
