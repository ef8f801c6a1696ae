/** An id with a display name, from a list in the settings. */
export interface IdName {
  id: string;
  name?: string;
}

/**
 * The business switches, with their built-in values. The back office replaces them one by one, with whatever
 * it sends: a switch is on only when it is exactly `true`, and a field may hold null.
 */
export class Business {
  // Session, shell and navigation
  /** Seconds. */
  application_idle_timeout = 600;
  /** Seconds. */
  default_request_timeout = 60;
  sox_enabled = false;
  self_authorizer = true;
  /** "Camera" or "CustomerIdentification". */
  default_home_screen = "Camera";
  /** "Barcode" or "Typed". */
  default_product_search_operation = "Barcode";
  /** "AUTOMATION_CODE", "EXTERNAL_CODE", or any other value for the product code. */
  product_code_display_type = "AUTOMATION_CODE";
  password_change_enabled = false;
  email_autocomplete_domain_list: string[] = [];
  /** Names of the operations menu, separated by ";". */
  operations?: string;
  /** Separated by ";". */
  available_reports?: string;

  // Logging, messages and counters
  elastic_enabled = false;
  /** Addresses, separated by ";". */
  elastic_servers?: string;
  unallowed_phone_numbers: string[] = [];
  remote_nsu_sync = false;
  /** Seconds. */
  paf_timeout = 120;

  // Product search and detail
  /** "numeric", or any other value for a text keyboard. */
  product_code_character_type = "numeric";
  product_images_enabled = false;
  /** "PRODUCT_CODE", or any other value for the EAN. */
  product_url_code_type?: string;
  product_medias_enabled = false;
  medias_provider?: string;
  product_details_enabled = false;
  product_details_provider?: string;
  product_recommendation_provider?: string;
  product_inventory_enabled = false;
  product_inventory_service_provider?: string;
  uuid_enabled = false;
  sale_by_style = false;
  enable_imei_iccid_validation = false;
  enable_reserve_products = false;
  enable_favorite_products = false;
  favorite_products_max_quantity = 10;
  favorite_products_max_quantity_msg =
    "Você já atingiu o limite de itens na lista de favoritos! Para favoritar um novo produto, retire um item da lista de favoritos.";
  showrooming_label = "Showrooming";
  additional_services?: boolean;

  // Code capture
  /** "CAMERA", or any other value for a hardware reader. */
  barcode_scanning_method = "CAMERA";
  item_multiplication_enabled = false;
  enables_automatic_addition_to_cart = false;
  enable_input_button_on_product_scanning_screen = false;
  /** "VAK" for the edition with tags and kits. */
  custom_barcode_handler?: string;
  enables_rfid_reading = false;
  enables_reading_by_rfid_only = false;
  /** The RFID screens keep the operator's choice here. */
  rfid_reading_power = 5;
  /** The RFID screens keep the operator's choice here. */
  rfid_writing_power = 5;

  // Cart
  /** "NONE" or "CONSTRAINED_PRICE". */
  price_change_behavior = "NONE";
  price_change_reasons_list: string[] = [];
  price_override = false;
  /** "desativado", "item" or "venda". */
  seller_identification_mode = "desativado";
  automatic_seller_identification_enabled = false;
  check_signin_before_sale = false;
  check_permission_manual_discount = false;
  /** Without a value or "NENHUM", there are no coupons. */
  discount_coupon_mode?: string;
  item_exclusion_by_sliding = true;
  item_exclusion_by_barcode_scanning = false;
  allow_generate_order = false;
  product_query_shortcut_on_the_cart_screen_enabled = false;
  product_remove_shortcut_on_the_cart_screen_enabled = false;
  scan_order_sold_in_store_items = false;
  enables_control_of_single_items_by_marketing = false;
  marketing_codes_to_control_the_items_inclusion: string[] = [];
  disable_order_redemption_calculation = false;
  /** Version of the cart's actions by order status. */
  fiscal_cart_order_operations?: Record<string, string> | null;
  /** "INTERNAL" or "EXTERNAL". */
  product_code_type_for_promotions = "INTERNAL";
  enable_editing_of_exchange_coupon_quantity = false;
  /** The label in the singular and in the plural. */
  promo_voucher_label = ["Voucher Promo", "Vouchers Promo"];
  promo_voucher_balance_enabled?: boolean;
  prescription?: boolean;
  allow_item_as_gift = false;

  // Fiscal identification, documents and receipts
  printing_enabled = true;
  send_mail_enabled = false;
  enable_type_nfce = true;
  ignore_mid_settings = false;
  /** A set of fields, by its name in `customer/form/mandatoryFields.ts`. */
  customer_mandatory_fields = "DEFAULT";
  use_customer_as_fiscal_customer = false;
  add_fiscal_document_msg = "Deseja adicionar CPF na nota?";
  cpf_in_note?: boolean;
  fiscal_auth_type?: string;
  no_fiscal_identification_marketing_codes: string[] = [];
  skip_fiscal_dialog_when_overlimit = false;
  minimum_value_for_mandatory_identification = 10000.01;
  /** By state, such as "SP=5000;RJ=8000.50". */
  minimum_value_for_fiscal_identification?: string;
  /** By state, such as "SP=5000;RJ=8000.50". */
  maximum_sale_value?: string;
  /** By state, such as "SP=EMAIL,PHONE". */
  mandatory_fiscal_fields?: string;
  /** States, separated by ";". */
  fiscal_menu_ufs?: string;
  /** "REMOTE", or any other value to keep the files on the device. */
  paf_file_storage_mode?: string;
  redirects_new_sale_when_printing = true;
  reprint_max_interval_days?: number;
  /** Separated by ";". */
  reprint_options?: string;

  // Payments
  available_payment_methods = ["CREDIT", "DEBIT"];
  available_payment_methods_names: IdName[] = [];
  payment_plan_enabled = false;
  parcials_payment_enabled = true;
  displays_interest_installment_amounts = true;
  /** "REVERSED_INTS_NUMBER" or "NATURAL_INTS_NUMBER". */
  payment_plan_display_order = "REVERSED_INTS_NUMBER";
  auto_select_unique_event = false;
  payment_methods_with_cashback: string[] = [];
  disabled_credit_card_bins: string[] = [];
  apply_charges_on_payment_value = false;
  installment_plan_provider?: string;
  payment_insurance_provider = "TAVO";
  /** For each wallet the code of its payment method. */
  e_wallet_qr_quor_options?: Record<string, string> | null;
  enable_givex_voucher_redirection_request = false;
  paymentlink_contact_confirmation_enabled = false;
  payment_auth_methods?: Record<string, string> | null;
  payment_auth_providers?: Record<string, string> | null;
  payment_auth_contingency_providers?: Record<string, string> | null;

  // Card, wallet and link payments
  mobile_recharge_operators = "KEV#LD";
  sitef_qr_not_accepted_vouchers?: string[];
  payment_link_send_methods = ["WHATSAPP"];
  payment_link_enable_copy_url_button = true;
  paymentlink_service_provider?: string;
  paymentlink_available_payment_methods = ["CREDIT_CARD"];
  payment_link_screen_mode = "MANUAL_ORDER_CREATION";
  /** Seconds. */
  gui_button_choice_timeout = 30;
  /** Secret: the key that encrypts card numbers, in hexadecimal. */
  triple_des_key?: string;

  // Customer
  /** Separated by ";". */
  customer_identification_types?: string;
  customer_identification_names: IdName[] = [];
  customer_identification_required?: boolean;
  unified_customer_identification_enabled?: boolean;
  customer_search_provider?: string;
  enable_more_documents?: boolean;
  request_employee_id_comfirmation = false;
  enable_customer_crud_by_rest_api = false;
  allow_current_customer_editing = false;
  show_marketing_fields = false;
  customer_data_marketing_fields?: string;
  discount_employee_search_enabled = false;
  interstate_selling = true;
  interstate_selling_allowed_modes: string[] = [];
  enable_end_user_license_agreement = false;
  address_service_provider = "SAP";
  biometric_payment_methods?: string[];
  state_registration_error_msg = "Inscrição Estadual Inválida";

  // Discounts and loyalty
  campaign_enabled = false;
  promotion_engine_enabled = false;
  allows_discount_rule_overlap = false;
  discount_rule_automatic_application?: boolean;
  manual_discount?: boolean;
  enable_screen_discount = false;
  loyalty_enabled = false;
  loyalty_provider?: string;

  // Gift cards, vouchers and covenants
  giftcard_recharge_methods: string[] = [];
  gift_card_mandatory_customer_identification = false;
  /** "GIVEX" or "PROMO". */
  giftcard_service_provider = "GIVEX";
  giftcard_type?: string;
  /** "CAMERA", or any other value for a hardware reader. */
  voucher_barcode_scanning_method = "CAMERA";
  voucher = { auto_search_fields: [] as string[] };
  /** Separated by ";". */
  covenant_identification_types?: string;

  // Orders and showrooming
  showrooming_enabled = false;
  showrooming_generate_order_enabled?: boolean;
  pos_can_retrieve_order?: boolean;
  must_reload_customer = false;
  /** Separated by ";". */
  order_search_types?: string;
  search_orders_return_limited_to = 30;
  /** Days. */
  search_orders_return_date_minus = 0;
  order_with_delivery_of_merged_items_allowed = false;
  allow_different_customers_on_orders?: boolean;
  multiple_orders_enabled = false;
  /** The back office sends one text that holds the names. */
  order_search_screen_operations: string[] | string = ["DETAIL_ORDER", "CANCEL_ORDER"];
  order_search_reload_customer_behavior = "V1";
  /** "Alphanumeric" or "Numeric". */
  external_order_number_keyboard_type = "Alphanumeric";
  order_status_filter: string[] = [];
  enable_load_all_orders_with_same_parent = false;
  group_sibling_orders_on_search_result = false;
  enable_search_order_number_by_external_parent_only = false;
  skip_orders_to_merge_selection_screen = false;
  load_multiple_orders_msg = "Deseja carregar os pedidos?";
  inject_inventories_into_orders = false;
  origin_system_name_map?: IdName[];
  /** Origin systems, separated by ";". A system may have its own message, after "=". */
  unloadable_origin_systems?: string;
  /** Where a label is shown, the number of days replaces its marker. */
  showrooming_freight_labels: Record<string, string> = {
    // biome-ignore-start lint/suspicious/noTemplateCurlyInString: the marker is part of the text
    PICKUP: "Disponível em ${FREIGHT_DAYS} dia(s)",
    SHIPMENT: "Prazo de ${FREIGHT_DAYS} dia(s)",
    DEFAULT: "Prazo de ${FREIGHT_DAYS} dia(s)",
    // biome-ignore-end lint/suspicious/noTemplateCurlyInString: the marker is part of the text
  };

  // Returns, exchanges and bill payments
  available_exchange_operation_methods = ["COUPON", "CPF", "COUPONLESS"];
  /** Days. */
  transaction_search_days_threshold = 90;
  exchange_max_days?: number;
  exchange_other_store?: boolean;
  return_max_days?: number;
  return_service_provider?: string;
  enables_exchange_rfid_reading = false;
  enables_exchange_by_rfid_only = false;
  epc_enable_prefix?: string;
  epc_disable_prefix?: string;
  available_billing_payment_methods = ["DEBIT"];

  // Service sales
  mobile_recharge_enabled = false;
  /** "TEF" or "QWS". */
  mobile_recharge_mode = "TEF";
  enable_parking_service = false;
  enable_parking_onload = false;
  /** Reais. */
  parking_sale_value = 0.01;
  parking_provider?: string;
}
