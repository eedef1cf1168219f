/*
 * Derives a product type from the build and the device, then joins it with the configured key into
 * one header value. The fields build on each other from top to bottom: `platform` has to come
 * first and `productHeader` last.
 */
import { Platform } from "@angular/cdk/platform";
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { ProductType } from "@app/core/records/auth.records";

/** How this build names itself to the web service. */
@Injectable({ providedIn: "root" })
export class ProductService {
  private readonly platform = inject(Platform);

  readonly productKey = environment.productKey;
  readonly productType = this.findProductType();
  /** Sent with sign-in and sign-up requests. */
  readonly productHeader = { "Kv-Product-Ua": `KV/Product/${this.productType}/${this.productKey}` };

  private findProductType(): ProductType {
    if (environment.native && this.platform.ANDROID) return ProductType.Android;
    if (environment.native && this.platform.IOS) return ProductType.iOS;
    // Also for a browser on a phone, where the build isn't native.
    return ProductType.Web;
  }
}
