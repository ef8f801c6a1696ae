import { piecesOf } from "../../foundation/values";
import type { MarketingPreferences } from "../CartCustomer";

type Channel = keyof MarketingPreferences;

/** The channels by their names in the store's setting, with the labels that operators read. */
const channels = new Map<string, { channel: Channel; label: string }>([
  ["email", { channel: "email", label: "E-mails" }],
  ["phonecall", { channel: "phoneCall", label: "ligações" }],
  ["sms", { channel: "sms", label: "SMS" }],
  ["whatsapp", { channel: "whatsapp", label: "WhatsApp" }],
]);

/** One checkbox, for one or more channels. */
interface ConsentBox {
  label: string;
  channels: [Channel, ...Channel[]];
}

/** Without the customer's consent, all channels are off. */
export const noPreferences: MarketingPreferences = {
  phoneCall: false,
  sms: false,
  email: false,
  whatsapp: false,
};

/** The customer's consent to advertising. Each channel is asked for beside the field that it needs. */
export class MarketingConsent {
  readonly preferences: MarketingPreferences;
  private readonly boxes = new Map<string, ConsentBox[]>();

  /** `setting` says which boxes are beside which field: "email:email;phone:phonecall|sms,whatsapp". */
  constructor(setting = "", known?: MarketingPreferences | null) {
    this.preferences = { ...noPreferences, ...known };
    for (const entry of piecesOf(setting, ";")) {
      const [field = "", groups = ""] = piecesOf(entry, ":");
      const boxes = piecesOf(groups, ",").flatMap(boxFor);
      if (boxes.length) this.boxes.set(field, boxes);
    }
  }

  boxesOf(field: "email" | "phone"): ConsentBox[] {
    return this.boxes.get(field) ?? [];
  }

  isTicked({ channels: [first] }: ConsentBox): boolean {
    return this.preferences[first];
  }

  tick({ channels }: ConsentBox, isWanted: boolean): void {
    for (const channel of channels) this.preferences[channel] = isWanted;
  }

  /** Withdraws the consent for the channels of this field. */
  clear(field: "email" | "phone"): void {
    for (const box of this.boxesOf(field)) this.tick(box, false);
  }
}

function boxFor(group: string): ConsentBox[] {
  const found = piecesOf(group, "|").flatMap((name) => channels.get(name) ?? []);
  const [first, ...others] = found.map(({ channel }) => channel);
  if (!first) return [];
  const labels = found.map(({ label }) => label).join(" / ");
  return [{ label: `Deseja receber ${labels}?`, channels: [first, ...others] }];
}
