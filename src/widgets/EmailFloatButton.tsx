import { type LucideIcon, Mail } from "lucide-preact";
import type { App } from "../app";
import { ReceiptMail } from "../fiscal/ReceiptMail";
import type { MailRequest } from "../foundation/MailService";
import { ButtonFloat } from "./ButtonFloat";

interface Props {
  app: App;
  /** The addresses that get the receipts. The window in which the operator changes them uses the same list. */
  mails?: string[];
  initSendRequest(): MailRequest;
  visible: boolean;
  disabled?: boolean;
  animate?: boolean;
  icon?: LucideIcon;
}

/** Opens the window that sends the receipts by e-mail. */
export function EmailFloatButton({ app, mails = [], initSendRequest, icon = Mail, ...look }: Props) {
  const open = () => void new ReceiptMail(app, mails, initSendRequest);
  return <ButtonFloat {...look} icon={icon} label="Enviar por e-mail" onClick={open} />;
}
