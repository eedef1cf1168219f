import { Directive, type OnInit, TemplateRef, ViewContainerRef, inject } from "@angular/core";
import { ExportType, environment } from "@app/core/environment/environment";

/** Creates its content only in builds that save modules, which the platform's own users use. */
@Directive({ selector: "[appFlagInternal]" })
export class FlagInternalDirective implements OnInit {
  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);

  ngOnInit(): void {
    if (environment.exportType === ExportType.Module) this.container.createEmbeddedView(this.template);
  }
}
