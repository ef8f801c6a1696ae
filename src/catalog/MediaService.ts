import type { App } from "../app";
import type { CallOptions } from "../foundation/HttpService";
import type { ProductMedia } from "./SaleInfo";

/** Fetches pictures and videos of products. */
export class MediaService {
  constructor(private readonly app: App) {}

  searchProductMedia(productCode: string): Promise<{ mediaDetails?: ProductMedia[] }> {
    return this.get(productCode, { needs: [], optional: true });
  }

  /** Fetches the content of a picture or video whose address is not absolute. `path` is its `url`. */
  getProductMedia(path: string): Promise<ArrayBuffer> {
    return this.get(path, { responseType: "arraybuffer" });
  }

  private get<T>(path: string, options: CallOptions<T>): Promise<T> {
    const { httpService, configService } = this.app;
    const provider = configService.config.business.medias_provider;
    return httpService.get(`/v1/media/products/code/${path}`, null, { provider, ...options });
  }
}
