/*
 * Reports to the web service that a piece of content was published, naming the running product by
 * the type and key that ProductService holds.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import type { Observable } from "rxjs";
import { ProductService } from "./product.service";

@Injectable({ providedIn: "root" })
export class ContentViewService {
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);

  /** Counts a model as published whenever an embed URL is made. */
  trackContentPublish(contentId: string, contentType: string): Observable<unknown> {
    // HttpClient sends nothing until somebody subscribes, so a caller that drops the returned
    // observable counts nothing.
    return this.http.post("/ws/user/analytics/content/inapp/publish", {
      version: 4,
      app_producttype: this.product.productType,
      app_productkey: this.product.productKey,
      content_type: contentType,
      content_id: contentId,
    });
  }
}
