import type { App } from "./app";
import { BillingPaymentService } from "./billing/BillingPaymentService";
import { billsRoad } from "./billing/closing";
import { BluebirdCaptureService } from "./capture/BluebirdCaptureService";
import { VakBarcodeHandler } from "./capture/VakBarcodeHandler";
import { CartService } from "./cart/CartService";
import { PrescriptionsService } from "./cart/PrescriptionsService";
import { CashFloats } from "./cash/CashFloats";
import { FavoriteService } from "./catalog/FavoriteService";
import { HeldStock } from "./catalog/HeldStock";
import { MediaService } from "./catalog/MediaService";
import { ProductService } from "./catalog/ProductService";
import { BiometricsService } from "./customer/BiometricsService";
import { CustomerService } from "./customer/CustomerService";
import { AutomaticDiscounts } from "./discount/AutomaticDiscounts";
import { CampaignServer } from "./discount/CampaignServer";
import { CashbackService } from "./discount/CashbackService";
import { DiscountService } from "./discount/DiscountService";
import { LoyaltyService } from "./discount/LoyaltyService";
import { PaymentDiscounts } from "./discount/PaymentDiscounts";
import { PromotionEngine } from "./discount/PromotionEngine";
import { EWalletService } from "./eft/EWalletService";
import { orderRoad } from "./fiscal/closing/order";
import { saleRoad } from "./fiscal/closing/sale";
import { servicesRoad } from "./fiscal/closing/services";
import { NFCeService } from "./fiscal/NFCeService";
import { PrinterService } from "./fiscal/PrinterService";
import { ReprintService } from "./fiscal/ReprintService";
import { DeviceService } from "./foundation/DeviceService";
import { MailService } from "./foundation/MailService";
import { MessagingService } from "./foundation/MessagingService";
import { SmsService } from "./foundation/SmsService";
import { FinancialService } from "./order/FinancialService";
import { FreightService } from "./order/FreightService";
import { OrderService } from "./order/OrderService";
import { InfoService } from "./payment/InfoService";
import { InstallmentPlanService } from "./payment/InstallmentPlanService";
import { PaymentService } from "./payment/PaymentService";
import { saleKinds } from "./payment/queue/saleKinds";
import { returnsRoad } from "./postsale/closing";
import { DonationService, donationsRoad } from "./postsale/DonationService";
import { exchangesRoad } from "./postsale/exchange/closing";
import { GivenBack } from "./postsale/GivenBack";
import { RFIDTransactionService } from "./postsale/RFIDTransactionService";
import { TransactionReturnService } from "./postsale/TransactionReturnService";
import { TransactionSearchService } from "./postsale/TransactionSearchService";
import { ReportService } from "./report/ReportService";
import { GrantedServices } from "./servicesale/GrantedServices";
import { MobileRechargeService } from "./servicesale/MobileRechargeService";
import { ParkingService } from "./servicesale/ParkingService";
import { ServiceSaleService } from "./servicesale/ServiceSaleService";
import { ServiceSales } from "./servicesale/ServiceSales";
import { CovenantService } from "./tender/covenant/CovenantService";
import { GiftCardService } from "./tender/giftcard/GiftCardService";
import { PaymentLinkService } from "./tender/link/PaymentLinkService";
import { InsuranceService } from "./tender/storecard/InsuranceService";
import { PrivateLabelService } from "./tender/storecard/PrivateLabelService";
import { VoucherService } from "./tender/voucher/VoucherService";

/**
 * The services that only a signed-in operator needs. The sign-in opens without them, and loads them before it lets
 * anybody in.
 */
const services = {
  cartService: CartService,
  favoriteService: FavoriteService,
  heldStock: HeldStock,
  mediaService: MediaService,
  productService: ProductService,
  bluebirdCaptureService: BluebirdCaptureService,
  prescriptionsService: PrescriptionsService,
  customerService: CustomerService,
  biometricsService: BiometricsService,
  automaticDiscounts: AutomaticDiscounts,
  campaignServer: CampaignServer,
  promotionEngine: PromotionEngine,
  discountService: DiscountService,
  cashbackService: CashbackService,
  loyaltyService: LoyaltyService,
  paymentDiscounts: PaymentDiscounts,
  paymentService: PaymentService,
  eWalletService: EWalletService,
  paymentLinkService: PaymentLinkService,
  covenantService: CovenantService,
  giftCardService: GiftCardService,
  privateLabelService: PrivateLabelService,
  voucherService: VoucherService,
  infoService: InfoService,
  installmentPlanService: InstallmentPlanService,
  insuranceService: InsuranceService,
  cashFloats: CashFloats,
  financialService: FinancialService,
  freightService: FreightService,
  orderService: OrderService,
  donationService: DonationService,
  transactionSearchService: TransactionSearchService,
  transactionReturnService: TransactionReturnService,
  rfidTransactionService: RFIDTransactionService,
  givenBack: GivenBack,
  billingPaymentService: BillingPaymentService,
  serviceSaleService: ServiceSaleService,
  grantedServices: GrantedServices,
  serviceSales: ServiceSales,
  mobileRechargeService: MobileRechargeService,
  parkingService: ParkingService,
  nfceService: NFCeService,
  printerService: PrinterService,
  reprintService: ReprintService,
  reportService: ReportService,
  deviceService: DeviceService,
  mailService: MailService,
  messagingService: MessagingService,
  smsService: SmsService,
};

export type SaleServices = { [Name in keyof typeof services]: InstanceType<(typeof services)[Name]> };

export function saleServices(app: App): SaleServices {
  Object.assign(app.paymentProcessor.kinds, saleKinds(app));
  Object.assign(app.closingService.roads, {
    bills: billsRoad(app),
    exchanges: exchangesRoad(app),
    donations: donationsRoad(app),
    order: orderRoad(app),
    returns: returnsRoad(app),
    sale: saleRoad(app),
    services: servicesRoad(app),
  });
  app.barcodeHandlers.set("VAK", VakBarcodeHandler);
  const made = Object.entries(services).map(([name, Service]) => [name, new Service(app)]);
  return Object.fromEntries(made);
}
