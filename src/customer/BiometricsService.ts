import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { CallOptions, HttpResponse } from "../foundation/HttpService";
import type { Biometrics, CartCustomer } from "./CartCustomer";

export interface FaceRecognitionRequest {
  storeNumber: Digits;
  terminalNumber: Digits;
  operatorCode: string | undefined;
  nsu: Digits;
  /** A JPEG in Base64. */
  image: string;
  /** The id of the customer's biometrics. */
  id: string | undefined;
  /** The purpose of the recognition: "SALE". */
  operationFlow: string;
  document: string | undefined;
}

type Recognised = HttpResponse<{ recognized?: unknown } | undefined>;

const WHOLE: CallOptions<Recognised> = { returnResponse: true, needs: [] };

/** The back office's calls about customers' faces, and the payment methods that need them. */
export class BiometricsService {
  constructor(private readonly app: App) {}

  /** Asks whether this is the customer's face. Only `recognized: true` means yes. */
  faceRecognition(request: FaceRecognitionRequest): Promise<Recognised> {
    return this.app.httpService.post("/v1/biometrics/face/recognition", request, WHOLE);
  }

  /** The picture with which the customer was registered. */
  getCustomerFaceImage(customer: CartCustomer | undefined): string | undefined {
    return customer?.biometrics?.faceImage || undefined;
  }

  isBiometricPaymentMethod(method: string): boolean {
    const { biometric_payment_methods: methods = [] } = this.app.configService.config.business;
    return method !== "" && methods.includes(method);
  }

  isCustomerBiometricsEnabled(customer: CartCustomer | undefined): boolean {
    return customer?.biometrics?.enabled === true;
  }

  hasCustomerBiometricsInfo(
    customer: CartCustomer | undefined,
  ): customer is CartCustomer & { biometrics: Biometrics } {
    return Boolean(customer?.biometrics);
  }
}
