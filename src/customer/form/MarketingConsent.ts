import type { MarketingPreferences } from "../CartCustomer";

type Channel = keyof MarketingPreferences;

/** By the names that the store's setting gives them, as the operator reads them. */
const channels = new Map<string, { channel: Channel; label: string }>([
  ["email", { channel: "email", label: "E-mails" }],
  ["phonecall", { channel: "phoneCall", label: "ligações" }],
  ["sms", { channel: "sms", label: "SMS" }],
  ["whatsapp", { channel: "whatsapp", label: "WhatsApp" }],
]);

/** One question for one or more channels. */
interface ConsentBox {
  label: string;
  channels: [Channel, ...Channel[]];
}

/** Until somebody says so, he wants nothing. */
export const noPreferences: MarketingPreferences = {
  phoneCall: false,
  sms: false,
  email: false,
  whatsapp: false,
};

/** By which ways a customer lets the store advertise to him: asked for beside the address that they need. */
export class MarketingConsent {
  readonly preferences: MarketingPreferences;
  private readonly boxes = new Map<string, ConsentBox[]>();

  /** `setting` tells what is asked where: "email:email;phone:phonecall|sms,whatsapp". */
  constructor(setting = "", known?: MarketingPreferences | null) {
    this.preferences = { ...noPreferences, ...known };
    for (const entry of setting.split(";")) {
      const [field = "", groups = ""] = entry.split(":");
      const boxes = groups.split(",").flatMap(boxFor);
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

  /** The address is gone. */
  clear(field: "email" | "phone"): void {
    for (const box of this.boxesOf(field)) this.tick(box, false);
  }
}

function boxFor(group: string): ConsentBox[] {
  const found = group.split("|").flatMap((name) => channels.get(name) ?? []);
  const [first, ...others] = found.map(({ channel }) => channel);
  if (!first) return [];
  const labels = found.map(({ label }) => label).join(" / ");
  return [{ label: `Deseja receber ${labels}?`, channels: [first, ...others] }];
}
