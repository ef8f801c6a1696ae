import type { App } from "../app";
import type { Closing, ClosingRoad, ClosingStep, GiveUp } from "../fiscal/ClosingService";
import { confirmPayments, tellUndone } from "../fiscal/closing/confirmPayments";
import { isRefusal, mayHaveHappened, messageOf } from "../foundation/failures";
import { formatMoney } from "../foundation/money";
import { undoNotice } from "../payment/undoNotice";
import { marked, type Text, text } from "../shell/text";
import type { BillingAnswer } from "./BillingPaymentService";
import { type BillTransaction, integrationRequest, type PaidBills } from "./integrationRequest";

/** Bills that were paid at the till and must be settled at the back office. */
export interface BillsClosing {
  paid: PaidBills;
  /** Reais. */
  received: number;
  /** The last attempt to register the payment, which must be confirmed. */
  transaction?: BillTransaction;
  answer?: BillingAnswer;
  /** Whether the back office may have confirmed the payment. This is not stored: after a restart nobody knows. */
  _mayBeSettled?: boolean;
}

/**
 * The steps that close a payment of bills. The back office registers and confirms it, and so settles the bills. After
 * that no debit is given back.
 */
export function billsRoad(app: App): ClosingRoad<BillsClosing> {
  const confirmLater = async ({ nsu }: Closing) => {
    await app.paymentProcessor.confirmLater(nsu);
    return "goOn" as const;
  };
  return {
    screen: "calderine.billingpaymentresult",
    steps: {
      integrate: integrate(app),
      confirmTransaction: confirmTransaction(app),
      confirmPayments: confirmPayments(app, confirmLater),
    },
  };
}

function integrate(app: App): ClosingStep<BillsClosing> {
  return {
    async run({ data }) {
      const request = integrationRequest(app, data.paid);
      data.transaction = { appInfo: request.appInfo, transactionKey: request.data.transactionKey };
      data.answer = await app.billingPaymentService.integrate(request);
      data._mayBeSettled = false;
    },

    async failed(session, closing, failure) {
      const { alertService, cartService } = app;
      const { data, nsu, _isResumed } = closing;
      const question = "Tentar efetivar o pagamento novamente?";
      const found = text`Operação ${nsu} (${formatMoney(data.received)}) não foi concluída.<br>${question}`;
      const asked = _isResumed
        ? alertService.confirm(found, 0)
        : alertService.confirm(withReason(failure, question));
      if (!(await session.here(asked))) return leave(app, closing);
      cartService.reloadNSU();
      closing._cartNsu = cartService.cart.nsu;
      return "again";
    },
  };
}

/**
 * Confirms the payment. When no answer comes, nobody knows whether the bills are settled. Then the debits stay, also when
 * the operator doesn't want to try again.
 */
function confirmTransaction(app: App): ClosingStep<BillsClosing> {
  return {
    async run({ data }) {
      const { appInfo, transactionKey } = data.transaction as BillTransaction;
      const date = app.platform.clock.now().toISOString();
      try {
        await app.billingPaymentService.confirmTransaction({
          appInfo,
          transactionKey: { ...transactionKey, date },
        });
      } catch (failure) {
        data._mayBeSettled ||= mayHaveHappened(failure);
        throw failure;
      }
    },

    async failed(session, closing, failure) {
      const { alertService } = app;
      const { data } = closing;
      const question = "Falha ao confirmar transação, deseja tentar novamente?";
      data._mayBeSettled ??= true;
      if (failure === undefined) return "again";
      if (!data._mayBeSettled)
        return (await session.here(alertService.confirm(withReason(failure, question))))
          ? "again"
          : leave(app, closing);
      if (isRefusal(failure)) {
        await session.here(
          alertService.restError(failure, "Não foi possível confirmar o pagamento das cobranças."),
        );
        return "goOn";
      }
      if (await session.here(alertService.confirm(question, 0))) return "again";
      const { nsu } = (data.transaction as BillTransaction).transactionKey;
      const paid = `A operação ${nsu} não foi confirmada, mas o cliente já pagou ${formatMoney(data.received)}.`;
      const advice = "Se as cobranças continuarem em aberto, não as receba de novo: peça a baixa ao suporte.";
      await session.here(alertService.warn(`${paid} ${advice}`));
      return "goOn";
    },
  };
}

/** The question whether to try again, after the back office's reason for a refusal: another try may be of no use. */
function withReason(failure: unknown, question: string): Text {
  const reason = isRefusal(failure) && messageOf(failure, "");
  return reason ? marked(`${reason}<br>${question}`) : question;
}

/** Returns to the payment of the same bills, or opens a new sale when that screen is gone. */
function leave(app: App, { data, nsu, _isResumed }: Closing<BillsClosing>): GiveUp {
  const { alertService, utilService } = app;
  const after = async () => {
    if (!_isResumed) return tellUndone(app);
    await alertService.alert("Aviso!", undoNotice(app, nsu, data.paid.payments));
    await utilService.navigateToMainScreen();
  };
  return { notice: false, after };
}
