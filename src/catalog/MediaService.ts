import type { App } from "../app";
import type { ProductMedia } from "./SaleInfo";

/** Pictures and videos of products. */
export class MediaService {
  constructor(private readonly app: App) {}

  searchProductMedia(productCode: string): Promise<{ mediaDetails?: ProductMedia[] }> {
    return this.get(productCode);
  }

  /** The content of a media whose address is not absolute: `path` is its `url`. */
  getProductMedia(path: string): Promise<ArrayBuffer> {
    return this.get(path, "arraybuffer");
  }

  private get<T>(path: string, responseType?: "arraybuffer"): Promise<T> {
    const { httpService, configService } = this.app;
    const url = `${httpService.backOffice}/v1/media/products/code/${path}`;
    const headers = { "Service-Provider": configService.config.business.medias_provider };
    return httpService.send("GET", url, headers, null, null, null, { responseType });
  }
}
