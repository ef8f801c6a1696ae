import type { BaseConfig } from "../BaseConfig";
import type { Business } from "../Business";
import {
  type Conversion,
  cardPrefixes,
  cutAt,
  idNames,
  labelMap,
  listOf,
  lowerCase,
  orBuiltIn,
  planProviders,
  readOrBuiltIn,
  seconds,
  upperCaseMap,
  words,
} from "./parameterValues";

type FieldOf<S extends "tefserver" | "orderserver" | "login"> = `${S}.${keyof BaseConfig[S] & string}`;

/** A field of the configuration that a parameter can fill. */
type ConfigField =
  | "theme"
  | `business.${keyof Business & string}`
  | FieldOf<"tefserver">
  | FieldOf<"orderserver">
  | FieldOf<"login">
  | `sms_info.order_ready.${"sender_id" | "message"}`
  | `payment_plan.search.${"providers" | "fb_providers"}`;

/**
 * The parameters that the back office may set, by their keys: the field that each one fills, and the conversion of its
 * value. Without a conversion the value is stored as it comes, even null. The terminal's identity and the back office's
 * address are missing on purpose: no list may change those.
 */
export const parameterTable = {
  "calderine.login.keyboard-type": "login.keyboard_type",
  "calderine.orderserver.host": "orderserver.host",
  "calderine.orderserver.port": "orderserver.port",
  "calderine.orderserver.secure": "orderserver.secure",
  "calderine.payment-plan.search.fallback-providers": ["payment_plan.search.fb_providers", planProviders],
  "calderine.payment-plan.search.providers": ["payment_plan.search.providers", planProviders],
  "calderine.sms-info.order-ready.message": "sms_info.order_ready.message",
  "calderine.sms-info.order-ready.sender-id": "sms_info.order_ready.sender_id",
  "calderine.tefserver.certificateActivationKey": "tefserver.certificateActivationKey",
  "calderine.tefserver.certificatePassword": "tefserver.certificatePassword",
  "calderine.tefserver.establishmentCode": "tefserver.establishmentCode",
  "calderine.tefserver.host": "tefserver.host",
  "calderine.tefserver.https-password-type": "tefserver.httpsPasswordType",
  "calderine.tefserver.httpsPassword": "tefserver.httpsPassword",
  "calderine.tefserver.port": "tefserver.port",
  "calderine.tefserver.provider": "tefserver.provider",
  "calderine.tefserver.secondaryHost": "tefserver.secondaryHost",
  "calderine.tefserver.secondaryPort": "tefserver.secondaryPort",
  "calderine.tefserver.secure": "tefserver.secure",
  "calderine.tefserver.sslProvider": "tefserver.sslProvider",
  "calderine.tefserver.store-cnpj": "tefserver.storeCnpj",
  "calderine.tefserver.store-number": "tefserver.storeNumber",
  "calderine.theme": "theme",
  "calderine.business.accepts-more-than-one-document-required-enabled": "business.enable_more_documents",
  "calderine.business.add-fiscal-document-msg": ["business.add_fiscal_document_msg", orBuiltIn],
  "calderine.business.address-service-provider": "business.address_service_provider",
  "calderine.business.allow-different-customers-on-orders": "business.allow_different_customers_on_orders",
  "calderine.business.allow-generate-order": "business.allow_generate_order",
  "calderine.business.allow-item-as-gift": "business.allow_item_as_gift",
  "calderine.business.allow_current_customer_editing": "business.allow_current_customer_editing",
  "calderine.business.allows-discount-rule-overlap": "business.allows_discount_rule_overlap",
  "calderine.business.application-idle-timeout": ["business.application_idle_timeout", seconds],
  "calderine.business.apply-charges-on-payment-value": "business.apply_charges_on_payment_value",
  "calderine.business.auto-select-unique-event": "business.auto_select_unique_event",
  "calderine.business.automatic-seller-identification-enabled":
    "business.automatic_seller_identification_enabled",
  "calderine.business.available-billing-payment-methods": [
    "business.available_billing_payment_methods",
    listOf(words),
  ],
  "calderine.business.available-exchange-operation-methods": [
    "business.available_exchange_operation_methods",
    listOf(words),
  ],
  "calderine.business.available-payment-methods": ["business.available_payment_methods", listOf(words)],
  "calderine.business.available-reports": "business.available_reports",
  "calderine.business.available_payment_methods_names": [
    "business.available_payment_methods_names",
    listOf(idNames),
  ],
  "calderine.business.barcode-scanning-method": "business.barcode_scanning_method",
  "calderine.business.biometric-payment-methods": [
    "business.biometric_payment_methods",
    listOf((list) => words(list.toUpperCase())),
  ],
  "calderine.business.campaign-enabled": "business.campaign_enabled",
  "calderine.business.check-permission-manual-discount": "business.check_permission_manual_discount",
  "calderine.business.check-signin-before-sale": "business.check_signin_before_sale",
  "calderine.business.covenant-identification-types": "business.covenant_identification_types",
  "calderine.business.custom-barcode-handler": "business.custom_barcode_handler",
  "calderine.business.customer-identification-names": [
    "business.customer_identification_names",
    listOf(idNames),
  ],
  "calderine.business.customer-identification-required-enabled": "business.customer_identification_required",
  "calderine.business.customer-identification-types": "business.customer_identification_types",
  "calderine.business.customer-search-provider": "business.customer_search_provider",
  "calderine.business.customer.mandatory-fields": "business.customer_mandatory_fields",
  "calderine.business.customer_data_marketing_fields": "business.customer_data_marketing_fields",
  "calderine.business.default-home-screen": "business.default_home_screen",
  "calderine.business.default-product-search-operation": [
    "business.default_product_search_operation",
    orBuiltIn,
  ],
  "calderine.business.default-request-timeout": ["business.default_request_timeout", seconds],
  "calderine.business.disable-order-redemption-calculation": "business.disable_order_redemption_calculation",
  "calderine.business.disabled-credit-card-bins": ["business.disabled_credit_card_bins", cardPrefixes],
  "calderine.business.discount-coupon-mode": "business.discount_coupon_mode",
  "calderine.business.discount-employee-search-enabled": "business.discount_employee_search_enabled",
  "calderine.business.discount-rule.automatic-application": "business.discount_rule_automatic_application",
  "calderine.business.discount-screen-required-enabled": "business.enable_screen_discount",
  "calderine.business.displays-interest-installment-amounts": [
    "business.displays_interest_installment_amounts",
    (value, builtIn) => value ?? builtIn,
  ],
  "calderine.business.elastic-enabled": "business.elastic_enabled",
  "calderine.business.elastic-servers": "business.elastic_servers",
  "calderine.business.email-autocomplete-domain-list": [
    "business.email_autocomplete_domain_list",
    listOf(words),
  ],
  "calderine.business.enable-additional-services": "business.additional_services",
  "calderine.business.enable-cpf-note": "business.cpf_in_note",
  "calderine.business.enable-end-user-license-agreement": "business.enable_end_user_license_agreement",
  "calderine.business.enable-givex-voucher-redirection-request":
    "business.enable_givex_voucher_redirection_request",
  "calderine.business.enable-imei-iccid-validation": "business.enable_imei_iccid_validation",
  "calderine.business.enable-input-button-on-product-scanning-screen":
    "business.enable_input_button_on_product_scanning_screen",
  "calderine.business.enable-load-all-orders-with-same-parent":
    "business.enable_load_all_orders_with_same_parent",
  "calderine.business.enable-manual-discount": "business.manual_discount",
  "calderine.business.enable-parking-onload": "business.enable_parking_onload",
  "calderine.business.enable-parking-service": "business.enable_parking_service",
  "calderine.business.enable-prescription": "business.prescription",
  "calderine.business.enable-search-order-number-by-external-parent-only":
    "business.enable_search_order_number_by_external_parent_only",
  "calderine.business.enable_customer_crud_by_rest_api": "business.enable_customer_crud_by_rest_api",
  "calderine.business.enable_editing_of_exchange_coupon_quantity":
    "business.enable_editing_of_exchange_coupon_quantity",
  "calderine.business.enabled-type-nfe-nfce": "business.enable_type_nfce",
  "calderine.business.enables-control-of-single-items-by-marketing":
    "business.enables_control_of_single_items_by_marketing",
  "calderine.business.enables-exchange-by-rfid-only": "business.enables_exchange_by_rfid_only",
  "calderine.business.enables-exchange-rfid-reading": "business.enables_exchange_rfid_reading",
  "calderine.business.enables-reading-by-rfid-only": "business.enables_reading_by_rfid_only",
  "calderine.business.enables-rfid-reading": "business.enables_rfid_reading",
  "calderine.business.enables_automatic_addition_to_cart": "business.enables_automatic_addition_to_cart",
  "calderine.business.epc-disable-prefix": "business.epc_disable_prefix",
  "calderine.business.epc-enable-prefix": "business.epc_enable_prefix",
  "calderine.business.exchange-max-days": "business.exchange_max_days",
  "calderine.business.exchange-other-store": "business.exchange_other_store",
  "calderine.business.favorite-products-enabled": "business.enable_favorite_products",
  "calderine.business.favorite-products-max-limit": "business.favorite_products_max_quantity",
  "calderine.business.fiscal-authorizer-type": "business.fiscal_auth_type",
  "calderine.business.fiscal-cart.order-operations": [
    "business.fiscal_cart_order_operations",
    upperCaseMap("Operação de Pedidos no Carrinho Fiscal"),
  ],
  "calderine.business.fiscal-menu-ufs": "business.fiscal_menu_ufs",
  "calderine.business.gift-card-mandatory-customer-identification":
    "business.gift_card_mandatory_customer_identification",
  "calderine.business.giftcard-recharge-methods": ["business.giftcard_recharge_methods", listOf(words)],
  "calderine.business.giftcard-type": "business.giftcard_type",
  "calderine.business.giftcard_service_provider": ["business.giftcard_service_provider", orBuiltIn],
  "calderine.business.group-sibling-orders-on-search-result":
    "business.group_sibling_orders_on_search_result",
  "calderine.business.gui.button-choice-timeout": "business.gui_button_choice_timeout",
  "calderine.business.ignore_mid_settings": "business.ignore_mid_settings",
  "calderine.business.inject-inventories-into-orders": "business.inject_inventories_into_orders",
  "calderine.business.installment-plan-provider": "business.installment_plan_provider",
  "calderine.business.interstate-selling": "business.interstate_selling",
  "calderine.business.interstate-selling-allowed-modes": [
    "business.interstate_selling_allowed_modes",
    listOf(cutAt("/")),
  ],
  "calderine.business.item-exclusion-by-barcode-scanning": "business.item_exclusion_by_barcode_scanning",
  "calderine.business.item-exclusion-by-sliding": "business.item_exclusion_by_sliding",
  "calderine.business.item-multiplication-enabled": "business.item_multiplication_enabled",
  "calderine.business.load-multiple-orders-msg": ["business.load_multiple_orders_msg", orBuiltIn],
  "calderine.business.loyalty-enabled": "business.loyalty_enabled",
  "calderine.business.loyalty-provider": "business.loyalty_provider",
  "calderine.business.mandatory-fields-for-fiscal-identification-by-state":
    "business.mandatory_fiscal_fields",
  "calderine.business.marketing-codes-to-control-the-items-inclusion": [
    "business.marketing_codes_to_control_the_items_inclusion",
    listOf(words),
  ],
  "calderine.business.max-favorites-reached-message": [
    "business.favorite_products_max_quantity_msg",
    orBuiltIn,
  ],
  "calderine.business.maximum-sale-value": "business.maximum_sale_value",
  "calderine.business.medias-provider": "business.medias_provider",
  "calderine.business.minimum-value-for-fiscal-identification-by-state":
    "business.minimum_value_for_fiscal_identification",
  "calderine.business.minimum-value-for-mandatory-identification":
    "business.minimum_value_for_mandatory_identification",
  "calderine.business.mobile-recharge-enabled": "business.mobile_recharge_enabled",
  "calderine.business.mobile-recharge-mode": "business.mobile_recharge_mode",
  "calderine.business.mobile-recharge-operators": "business.mobile_recharge_operators",
  "calderine.business.multiple-orders-enabled": "business.multiple_orders_enabled",
  "calderine.business.must-reload-customer": "business.must_reload_customer",
  "calderine.business.no-fiscal-identification-marketing-codes": [
    "business.no_fiscal_identification_marketing_codes",
    listOf(cutAt(";")),
  ],
  "calderine.business.operations": "business.operations",
  "calderine.business.order-search-types": "business.order_search_types",
  "calderine.business.order-search.reload-customer-behavior": [
    "business.order_search_reload_customer_behavior",
    orBuiltIn,
  ],
  "calderine.business.order-status-filter": ["business.order_status_filter", listOf(words)],
  "calderine.business.order-with-delivery-of-merged-items-allowed":
    "business.order_with_delivery_of_merged_items_allowed",
  "calderine.business.order.external-order-number-keyboard-type": [
    "business.external_order_number_keyboard_type",
    orBuiltIn,
  ],
  "calderine.business.order.order-search-screen.operations": "business.order_search_screen_operations",
  "calderine.business.order.uses-customer-identified-as-fiscal-customer":
    "business.use_customer_as_fiscal_customer",
  "calderine.business.origin-system-name-map": ["business.origin_system_name_map", listOf(idNames)],
  "calderine.business.paf-file-storage-mode": "business.paf_file_storage_mode",
  "calderine.business.paf-timeout": "business.paf_timeout",
  "calderine.business.parking-provider": "business.parking_provider",
  "calderine.business.parking-sale-value": "business.parking_sale_value",
  "calderine.business.partials-payments-enabled": "business.parcials_payment_enabled",
  "calderine.business.password-change-enabled": "business.password_change_enabled",
  "calderine.business.payment-insurance-provider": ["business.payment_insurance_provider", orBuiltIn],
  "calderine.business.payment-link-send-methods": [
    "business.payment_link_send_methods",
    readOrBuiltIn(words),
  ],
  "calderine.business.payment-link.available-payment-methods": [
    "business.paymentlink_available_payment_methods",
    readOrBuiltIn(words),
  ],
  "calderine.business.payment-link.contact-confirmation-enabled":
    "business.paymentlink_contact_confirmation_enabled",
  "calderine.business.payment-link.enable-copy-url-button": "business.payment_link_enable_copy_url_button",
  "calderine.business.payment-link.screen-mode": "business.payment_link_screen_mode",
  "calderine.business.payment-link.service-provider": "business.paymentlink_service_provider",
  "calderine.business.payment-plan-display-order": "business.payment_plan_display_order",
  "calderine.business.payment-plan-enabled": "business.payment_plan_enabled",
  "calderine.business.payment_auth_contingency_providers": [
    "business.payment_auth_contingency_providers",
    upperCaseMap("Forma de contingência para autorização do pagamento"),
  ],
  "calderine.business.payment_auth_methods": [
    "business.payment_auth_methods",
    upperCaseMap("Métodos de autorização do pagamento"),
  ],
  "calderine.business.payment_auth_providers": [
    "business.payment_auth_providers",
    upperCaseMap("Provedores de autorização do pagamento"),
  ],
  "calderine.business.payment_methods_with_cashback": [
    "business.payment_methods_with_cashback",
    listOf(words),
  ],
  "calderine.business.pos-can-retrieve-order": "business.pos_can_retrieve_order",
  "calderine.business.price-change-reasons": ["business.price_change_reasons_list", listOf(cutAt("|"))],
  "calderine.business.price_change_behavior": "business.price_change_behavior",
  "calderine.business.price_override": "business.price_override",
  "calderine.business.printing-enabled": "business.printing_enabled",
  "calderine.business.product-code-character-type": ["business.product_code_character_type", lowerCase],
  "calderine.business.product-code-display-type": "business.product_code_display_type",
  "calderine.business.product-code-type-for-promotions": "business.product_code_type_for_promotions",
  "calderine.business.product-details-enabled": "business.product_details_enabled",
  "calderine.business.product-details-provider": "business.product_details_provider",
  "calderine.business.product-image-url-code-type": "business.product_url_code_type",
  "calderine.business.product-images-enabled": "business.product_images_enabled",
  "calderine.business.product-inventory-enabled": "business.product_inventory_enabled",
  "calderine.business.product-medias-enabled": "business.product_medias_enabled",
  "calderine.business.product-query-shortcut-on-the-cart-screen-enabled":
    "business.product_query_shortcut_on_the_cart_screen_enabled",
  "calderine.business.product-remove-shortcut-on-the-cart-screen-enabled":
    "business.product_remove_shortcut_on_the_cart_screen_enabled",
  "calderine.business.promo-voucher-balance-enabled": "business.promo_voucher_balance_enabled",
  "calderine.business.promo-voucher-label": ["business.promo_voucher_label", readOrBuiltIn(cutAt(","))],
  "calderine.business.promotion-engine-enabled": "business.promotion_engine_enabled",
  "calderine.business.qr-quor-options": ["business.e_wallet_qr_quor_options", upperCaseMap("Opções QRQuor")],
  "calderine.business.redirects-new-sale-when-printing": "business.redirects_new_sale_when_printing",
  "calderine.business.remote_nsu_sync": "business.remote_nsu_sync",
  "calderine.business.reprint-max-interval-days": "business.reprint_max_interval_days",
  "calderine.business.reprint-options": "business.reprint_options",
  "calderine.business.request-employees-id-confirmation": "business.request_employee_id_comfirmation",
  "calderine.business.reserve-product-required-enabled": "business.enable_reserve_products",
  "calderine.business.return-max-days": "business.return_max_days",
  "calderine.business.return-service-provider": "business.return_service_provider",
  "calderine.business.rfid-reading-power": "business.rfid_reading_power",
  "calderine.business.rfid-writing-power": "business.rfid_writing_power",
  "calderine.business.sale-by-style": "business.sale_by_style",
  "calderine.business.scan-order-sold-in-store-items": "business.scan_order_sold_in_store_items",
  "calderine.business.search-orders-return-date-minus": [
    "business.search_orders_return_date_minus",
    orBuiltIn,
  ],
  "calderine.business.search-orders-return-limited-to": "business.search_orders_return_limited_to",
  "calderine.business.self_authorizer": "business.self_authorizer",
  "calderine.business.seller-identification-mode": ["business.seller_identification_mode", lowerCase],
  "calderine.business.send-mail-enabled": "business.send_mail_enabled",
  "calderine.business.settings-product-recommendation-provider": "business.product_recommendation_provider",
  "calderine.business.show_marketing_fields": "business.show_marketing_fields",
  "calderine.business.showrooming-freight-labels": [
    "business.showrooming_freight_labels",
    labelMap("Mensagens de Frete em Showrooming"),
  ],
  "calderine.business.showrooming-label": [
    "business.showrooming_label",
    readOrBuiltIn((label) => label.trim().slice(0, 25)),
  ],
  "calderine.business.showrooming_enabled": "business.showrooming_enabled",
  "calderine.business.showrooming_generate_order_enabled": "business.showrooming_generate_order_enabled",
  "calderine.business.sitef-qr-not-accepted-vouchers": [
    "business.sitef_qr_not_accepted_vouchers",
    readOrBuiltIn(words),
  ],
  "calderine.business.skip-fiscal-dialog-when-overlimit": "business.skip_fiscal_dialog_when_overlimit",
  "calderine.business.skip-orders-to-merge-selection-screen":
    "business.skip_orders_to_merge_selection_screen",
  "calderine.business.sox-enabled": "business.sox_enabled",
  "calderine.business.state-registration-error-msg": ["business.state_registration_error_msg", orBuiltIn],
  "calderine.business.transaction-search-days-threshold": "business.transaction_search_days_threshold",
  "calderine.business.triple-des-key": "business.triple_des_key",
  "calderine.business.unallowed-phone-numbers": ["business.unallowed_phone_numbers", listOf(cutAt(";"))],
  "calderine.business.unified-customer-identification-enabled":
    "business.unified_customer_identification_enabled",
  "calderine.business.unloadable-origin-systems": "business.unloadable_origin_systems",
  "calderine.business.uuid-enabled": "business.uuid_enabled",
  "calderine.business.voucher-barcode-scanning-method": "business.voucher_barcode_scanning_method",
  "calderine.business.voucher.auto-search-fields": [
    "business.voucher",
    (value, ...more) => ({ auto_search_fields: listOf(words)(value, ...more) }),
  ],
} satisfies Record<string, ConfigField | [ConfigField, Conversion]>;
