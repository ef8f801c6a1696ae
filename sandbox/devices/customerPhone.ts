import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { PhonePayment } from "../backOffice/phone";
import type { Data } from "../backOffice/seed";
import { standIn } from "./standIn";

/** The customer's phone: it scans QR codes and opens links. It belongs neither to the app nor to its device. */
export class CustomerPhone {
  constructor(private readonly fetch: Fetch) {}

  async look(): Promise<Data["phone"]> {
    return (await this.fetch(standIn("phone"), {})).json();
  }

  /** Says whether somebody has the phone in hand. Then it doesn't pay by itself. */
  async take(isInHand: boolean): Promise<void> {
    await this.fetch(standIn("phone"), { method: "PUT", body: JSON.stringify({ isInHand }) });
  }

  async scan(name: string, value: number): Promise<PhonePayment> {
    const body = JSON.stringify({ name, value });
    return (await this.fetch(standIn("phone"), { method: "POST", body })).json();
  }

  async answer({ id }: PhonePayment, state: PhonePayment["state"]): Promise<void> {
    await this.fetch(standIn(`phone/${id}`), { method: "POST", body: new URLSearchParams({ state }) });
  }
}
