import { Location } from "@angular/common";
import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  type OnInit,
  afterNextRender,
  computed,
  effect,
  inject,
  signal,
  untracked,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, RouterOutlet } from "@angular/router";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store } from "@ngxs/store";
import { debounceTime, fromEvent } from "rxjs";
import { isTouchDevice } from "@app/core/environment/device";
import { MobileNavComponent } from "../header/mobile-nav.component";
import { SiteFooterType, SiteHeaderType } from "@app/core/view/site-frame.records";
import { SiteFooterComponent } from "./site-footer.component";
import { SiteHeaderComponent } from "../header/site-header.component";

/** What a route may say about the frame around it. */
export interface FrameData {
  siteHeaderType?: SiteHeaderType;
  /** The header floats over the screen instead of pushing it down. */
  overlayHeader?: boolean;
  /** The screen fills the window and scrolls its own panels. */
  fixedHeight?: boolean;
  /** The screen scrolls on with momentum on touch devices. */
  overflowFix?: boolean;
}

/** The frame of the main screens: site header, navigation, and a tab bar on phones and tablets. */
@Component({
  selector: "app-master",
  imports: [MobileNavComponent, RouterOutlet, SiteFooterComponent, SiteHeaderComponent],
  templateUrl: "./master.component.html",
  styleUrl: "./master.component.css",
  host: { "(window:scroll)": "updateScroll()" },
})
export class MasterComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly document = inject(DOCUMENT);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly data: FrameData = inject(ActivatedRoute).snapshot.data;

  readonly siteHeaderOverlay = this.data.overlayHeader ?? false;
  readonly fixedHeight = this.data.fixedHeight ?? false;
  readonly overflowFix = this.data.overflowFix ?? false;
  readonly scrollTop = signal(0);
  readonly canScroll = signal(true);

  protected readonly headerType = this.store.selectSignal(LayoutState.getSiteHeader);
  protected readonly footerType = this.store.selectSignal(LayoutState.getSiteFooter);
  protected readonly hasHeader = computed(() => this.headerType() !== SiteHeaderType.Hide);
  protected readonly hasFooter = computed(() => this.footerType() === SiteFooterType.Mobile);
  protected readonly transparent = computed(() => this.siteHeaderOverlay && this.scrollTop() === 0 && this.canScroll());

  private readonly isTouchDevice = isTouchDevice();

  constructor() {
    effect(() => {
      const footer = this.getFooterType(this.headerType());
      untracked(() => this.store.dispatch(new LayoutActions.SetFooter(footer)));
    });
    fromEvent(window, "resize")
      .pipe(debounceTime(50), takeUntilDestroyed(inject(DestroyRef)))
      .subscribe(() => this.updateHeightUnit());
    const moves = inject(Location).subscribe(() => this.closeMenus());
    inject(DestroyRef).onDestroy(() => moves.unsubscribe());
    afterNextRender(() => {
      this.updateScroll();
      this.updateHeightUnit();
    });
  }

  ngOnInit(): void {
    this.store.dispatch(new LayoutActions.SetHeader(this.data.siteHeaderType ?? SiteHeaderType.Application));
  }

  protected updateScroll(): void {
    const { scrollHeight, clientHeight } = this.document.documentElement;
    this.scrollTop.set(window.scrollY);
    this.canScroll.set(scrollHeight > clientHeight);
  }

  /** Going back or forward, they would stay open over the other page where both have the same header. */
  private closeMenus(): void {
    for (const backdrop of this.document.querySelectorAll<HTMLElement>(".cdk-overlay-transparent-backdrop"))
      backdrop.click();
  }

  private getFooterType(header: SiteHeaderType): SiteFooterType {
    const hasTabs = header === SiteHeaderType.Application || header === SiteHeaderType.Search;
    return this.isTouchDevice && hasTabs ? SiteFooterType.Mobile : SiteFooterType.None;
  }

  /** Phones count their address bar into `vh`; this unit leaves it out. */
  private updateHeightUnit(): void {
    this.element.style.setProperty("--vh", `${window.innerHeight / 100}px`);
  }
}
