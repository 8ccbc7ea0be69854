import { OverlayContainer } from '@angular/cdk/overlay';
import {
  ApplicationRef,
  booleanAttribute,
  type ComponentRef,
  createComponent,
  Directive,
  ElementRef,
  inject,
  InjectionToken,
  Input,
  type OnChanges,
  type OnDestroy,
  type OnInit,
  type SimpleChanges,
} from '@angular/core';
import { frameDurationMs } from '@ui-kit/theme/theme-constants.model';
import { PositionObserver } from './position-observer';
import { TooltipComponent } from './tooltip.component';
import {
  isBlankTooltip,
  placeTooltip,
  type TooltipAlignment,
  type TooltipContent,
  type TooltipEvent,
  type TooltipMode,
  type TooltipPosition,
  type TooltipTextType,
  type TooltipVariant,
} from './tooltip.model';

/** `showDelay` is in ms. It applies to tooltips whose own delay is null. */
export type TooltipConfig = { showDelay?: number };
export const TooltipConfigToken = new InjectionToken<TooltipConfig>('app.tooltip.config');

type TooltipState =
  | { name: 'hidden' }
  | { name: 'pending'; timer: ReturnType<typeof setTimeout> }
  | { name: 'shown'; bubble: ComponentRef<TooltipComponent> };

/**
 * The hovered elements with a tooltip, from the outermost to the innermost. Only the innermost one
 * shows its tooltip.
 */
let hovered: TooltipDirective[] = [];

/**
 * Shows a tooltip. A page can have thousands of these directives, but only one visible tooltip. To save
 * time and memory, the inputs are plain fields, the listeners don't trigger change detection, and
 * everything else is created on demand.
 */
@Directive({
  selector: '[appTooltip]',
  host: {
    '[class.has-tooltip]': '!isTooltipDisabled',
    '[class.tooltip-dashed]': `appTooltipDecoration === 'dashed'`,
    '[style.cursor]': 'isTooltipDisabled ? null : appTooltipCursor',
  },
})
export class TooltipDirective implements OnChanges, OnInit, OnDestroy {
  @Input() appTooltip?: TooltipContent | null;
  /** Makes no difference, because the tooltip always renders its text as HTML. */
  @Input() appTooltipTextType: TooltipTextType = 'text';
  @Input({ transform: booleanAttribute }) appTooltipShowIcon = false;
  /** The delay in ms. */
  @Input() appTooltipShowDelay: number | null | undefined = 1000;
  @Input() appTooltipPosition: TooltipPosition = 'top';
  @Input() appTooltipClass?: string;
  @Input() appTooltipAlignment: TooltipAlignment = 'start';
  @Input() appTooltipEvent: readonly TooltipEvent[] = ['hover'];
  @Input({ transform: booleanAttribute }) appTooltipCheckElementDisable = true;
  @Input() appTooltipMode: TooltipMode = 'onEvent';
  /** The time in ms between updates of the tooltip's position. Use "frame" for moving elements. */
  @Input() appTooltipPositionUpdateInterval: number | 'frame' = 200;
  @Input() appTooltipCursor?: string;
  @Input() appTooltipDecoration?: 'dashed';
  @Input() appTooltipVariant: TooltipVariant | null | undefined = 'default';
  @Input({ transform: booleanAttribute }) appTooltipDisabled = false;
  @Input({ transform: booleanAttribute }) appTooltipShown = false;

  private readonly host =
    inject<ElementRef<HTMLElement & { disabled?: boolean }>>(ElementRef).nativeElement;
  private readonly config = inject(TooltipConfigToken, { optional: true });
  private readonly applicationRef = inject(ApplicationRef);
  private readonly overlayContainer = inject(OverlayContainer);

  private state: TooltipState = { name: 'hidden' };
  private positionObserver?: PositionObserver;
  private hasFocus = false;
  private wasShown = false;

  protected get isTooltipDisabled(): boolean {
    return (
      this.appTooltipDisabled ||
      (this.appTooltipCheckElementDisable && !!this.host.disabled) ||
      isBlankTooltip(this.appTooltip)
    );
  }

  ngOnInit(): void {
    if (this.appTooltipMode === 'manual') return;
    if (this.appTooltipEvent.includes('hover')) {
      // Waits until the pointer moves, because `mouseenter` is also sent when an element appears
      // under a resting pointer. Listens in the capture phase, so that outer elements come first.
      const enterOnMove = () => {
        if (this.isTooltipDisabled) return; // The tooltip may be enabled before the next move
        this.host.removeEventListener('mousemove', enterOnMove, true);
        this.enterByPointer();
      };
      this.host.addEventListener('mouseenter', () =>
        this.host.addEventListener('mousemove', enterOnMove, true),
      );
      this.host.addEventListener('mouseleave', () => {
        this.host.removeEventListener('mousemove', enterOnMove, true);
        this.leaveByPointer();
      });
    }
    if (this.appTooltipEvent.includes('focus')) {
      this.host.addEventListener('focusin', () => {
        this.hasFocus = !this.isTooltipDisabled;
        this.showIfEnabled();
      });
      this.host.addEventListener('focusout', () => {
        this.hasFocus = false;
        this.hideUnlessFocused();
      });
    }
  }

  ngOnChanges(changes: SimpleChanges): void {
    const isShown = this.appTooltipShown && !this.isTooltipDisabled;
    if (isShown && !this.wasShown) this.show();
    if (!isShown && this.wasShown && this.appTooltipMode === 'manual') this.hide();
    this.wasShown = isShown;

    if (this.appTooltipDisabled) this.hide();
    if (this.state.name !== 'shown') return;
    if (changes['appTooltip']) this.setText(this.state.bubble);
    this.state.bubble.setInput('variant', this.appTooltipVariant ?? 'default');
  }

  ngOnDestroy(): void {
    this.leaveByPointer();
    this.hide();
  }

  private enterByPointer(): void {
    const outer = hovered.filter(({ host }) => host !== this.host && host.contains(this.host));
    hovered = [...outer, this];
    outer.at(-1)?.hide();
    this.show();
  }

  private leaveByPointer(): void {
    this.hideUnlessFocused();
    if (hovered.at(-1) !== this) return;
    hovered.pop();
    const outer = hovered.at(-1);
    if (outer?.host.matches(':hover')) outer.showIfEnabled();
  }

  private showIfEnabled(): void {
    if (!this.isTooltipDisabled) this.show();
  }

  private hideUnlessFocused(): void {
    if (!this.hasFocus) this.hide();
  }

  show(): void {
    if (this.state.name !== 'hidden') return;
    const delay = this.appTooltipShowDelay ?? this.config?.showDelay;
    if (delay === undefined) {
      this.createBubble();
      return;
    }
    this.state = { name: 'pending', timer: setTimeout(() => this.createBubble(), delay) };
  }

  private createBubble(): void {
    // The host may have been disabled or removed during the delay.
    if (this.isTooltipDisabled || !this.host.checkVisibility()) {
      this.state = { name: 'hidden' };
      return;
    }
    const bubble = createComponent(TooltipComponent, {
      environmentInjector: this.applicationRef.injector,
    });
    this.state = { name: 'shown', bubble };
    this.setText(bubble);
    bubble.setInput('variant', this.appTooltipVariant ?? 'default');
    bubble.setInput('showIcon', this.appTooltipShowIcon);
    const element: HTMLElement = bubble.location.nativeElement;
    if (this.appTooltipClass) element.classList.add(...this.appTooltipClass.split(' '));
    this.applicationRef.attachView(bubble.hostView);
    this.overlayContainer.getContainerElement().append(element);
    bubble.changeDetectorRef.detectChanges();
    this.shareStyleScope(bubble);
    this.placeBubble(element);
    const interval = this.appTooltipPositionUpdateInterval;
    this.positionObserver ??= new PositionObserver();
    this.positionObserver.start(this.host, () => this.updatePosition(element), {
      intervalInMs: interval === 'frame' ? frameDurationMs : interval,
    });
  }

  hide(): void {
    const { state } = this;
    // The state changes at once, because the pointer may return while the bubble is still fading out.
    this.state = { name: 'hidden' };
    if (state.name === 'pending') clearTimeout(state.timer);
    if (state.name !== 'shown') return;
    this.positionObserver?.stop();
    const element: HTMLElement = state.bubble.location.nativeElement;
    element.classList.add('leaving');
    const animations = element.getAnimations({ subtree: true }).map(({ finished }) => finished);
    void Promise.allSettled(animations).then(() => state.bubble.destroy());
  }

  private setText(bubble: ComponentRef<TooltipComponent>): void {
    const content = this.appTooltip;
    if (content == null) return;
    const { title, body, note, options } =
      typeof content === 'string' ? { body: content } : { ...content };
    bubble.setInput('title', title);
    bubble.setInput('text', body);
    bubble.setInput('note', note);
    bubble.setInput('options', options);
  }

  /**
   * Lets a component style the content of its tooltips. Otherwise Angular would apply the
   * component's styles only to elements in its own template.
   */
  private shareStyleScope(bubble: ComponentRef<TooltipComponent>): void {
    const scope = this.host.getAttributeNames().find((name) => name.startsWith('_ngcontent-'));
    if (!scope) return;
    const text = bubble.instance.tooltipTextElement()?.nativeElement;
    const elements = [bubble.location.nativeElement, text, ...(text?.querySelectorAll('*') ?? [])];
    for (const element of elements) element?.setAttribute(scope, '');
  }

  /**
   * Moves the bubble with its element, or hides the bubble if the element is no longer visible.
   * When a menu closes, for example, its elements disappear without an event.
   */
  private updatePosition(bubble: HTMLElement): void {
    if (this.host.checkVisibility()) this.placeBubble(bubble);
    else this.hide();
  }

  private placeBubble(bubble: HTMLElement): void {
    const setSide = (side: TooltipPosition) => {
      bubble.classList.remove('side-top', 'side-bottom', 'side-left', 'side-right');
      bubble.classList.add(`side-${side}`);
    };
    setSide(this.appTooltipPosition); // The measured size includes the gap on this side
    const { top, left, width, height } = this.host.getBoundingClientRect();
    const root = document.querySelector('app-root');
    const margin = root && getComputedStyle(root).getPropertyValue('--app-horizontal-padding');
    const corner = placeTooltip({
      // `clientHeight` excludes the borders, but is 0 for inline elements.
      host: { top, left, width, height: this.host.clientHeight || height },
      bubble: bubble.getBoundingClientRect(),
      position: this.appTooltipPosition,
      alignment: this.appTooltipAlignment,
      window: { width: window.innerWidth, height: window.innerHeight },
      pageMargin: parseInt(margin ?? '', 10) || 0,
    });
    setSide(corner.side);
    bubble.style.top = `${corner.top}px`;
    bubble.style.left = `${corner.left}px`;
  }
}
