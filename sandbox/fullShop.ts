/**
 * Settings that switch on optional features of a store, so that newcomers see them. Warranties are not among them: where
 * lines have quantities, a notice about them would follow each product.
 */
export const fullShop = {
  "calderine.business.campaign-enabled": true,
  "calderine.business.loyalty-enabled": true,
  "calderine.business.item-multiplication-enabled": true,
  "calderine.business.enable-manual-discount": true,
  "calderine.business.fiscal-menu-ufs": "SP",
  "calderine.business.discount-coupon-mode": "CUPOM",
  "calderine.business.payment_methods_with_cashback": "CREDIT",
  "calderine.business.giftcard-recharge-methods": "PHYSICAL_CARD VIRTUAL_CARD",
  "calderine.business.covenant-identification-types": "MERQ",
  "calderine.business.order-search-types": "DETAILED;DETAILED_V3;RENEW_PAYMENT_LINK;ORDER_COPY",
  "calderine.business.available-payment-methods":
    "CREDIT CREDIT_WITH_INSTALMENTS DEBIT CASH QR_QUOR GIFT_CARD VOUCHER_GIVEX VOUCHER_HALVIX PAYMENT_LINK INSTALLMENT_PLAN COVENANT TOTVSCARD_CREDIT_BOOK",
  "calderine.business.remote_nsu_sync": true,
  "calderine.business.send-mail-enabled": true,
  "calderine.business.available-reports":
    "MY_SALES;STORE_SALES;CONSOLIDATED_STORE_SALES;CONSOLIDATED_STORE_SALES_BY_STORE;CONSOLIDATED_STORE_SALES_BY_TERMINAL",
  "calderine.business.operations":
    "EXCHANGE_V2;RETURN;DONATION;REPRINT;BILLING_PAYMENT;DETACHED_CHANGE_RFID_TAG;RFID_DEACTIVATION;ANNULMENT",
  "calderine.business.available-exchange-operation-methods": "COUPON CPF COUPONLESS EPC",
  "calderine.business.reprint-options": "DOCUMENT;NSU;LAST_TERMINAL_TRANSACTIONS;LAST_STORE_TRANSACTIONS",
  "calderine.business.showrooming_enabled": true,
  "calderine.business.showrooming_generate_order_enabled": true,
  "calderine.business.mobile-recharge-enabled": true,
  "calderine.business.enable-parking-service": true,
  "calderine.business.parking-sale-value": 100,
};
