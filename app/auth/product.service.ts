import { Platform } from "@angular/cdk/platform";
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/shell/environment";

export enum ProductType {
  Web = "web",
  Android = "mobile_android",
  iOS = "mobile_ios",
}

/** What this build calls itself on the web service. */
@Injectable({ providedIn: "root" })
export class ProductService {
  private readonly device = inject(Platform);

  readonly productKey = environment.productKey;
  readonly productType = this.getProductType();
  readonly productHeader = { "Kv-Product-Ua": `KV/Product/${this.productType}/${this.productKey}` };

  private getProductType(): ProductType {
    if (environment.native && this.device.ANDROID) {
      return ProductType.Android;
    }
    return environment.native && this.device.IOS ? ProductType.iOS : ProductType.Web;
  }
}
