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
 * The tooltips of the hovered elements, from the outermost element to the innermost. Only the
 * innermost element shows its tooltip.
 */
let hoveredTooltips: TooltipDirective[] = [];

/** Outer elements get the event first, so that the innermost tooltip replaces the others. */
const outerElementsFirst = { capture: true };

/**
 * Shows a tooltip. A page can have thousands of these directives, but only one visible tooltip. To
 * save time and memory, the inputs are plain fields, the listeners don't trigger change detection,
 * and everything else is created on demand.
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
  /** Has no effect, because the text is always rendered as HTML. */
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
  private isShownByFocus = false;
  private wasShownByInput = false;

  protected get isTooltipDisabled(): boolean {
    return (
      this.appTooltipDisabled ||
      (this.appTooltipCheckElementDisable && !!this.host.disabled) ||
      isBlankTooltip(this.appTooltip)
    );
  }

  ngOnInit(): void {
    if (this.appTooltipMode === 'manual') return;
    if (this.appTooltipEvent.includes('hover')) this.listenToPointer();
    if (this.appTooltipEvent.includes('focus')) this.listenToFocus();
  }

  private listenToPointer(): void {
    // Waits until the pointer moves, because `mouseenter` also fires when an element appears under
    // the pointer.
    const showOnFirstMove = () => {
      if (this.isTooltipDisabled) return; // The tooltip may be enabled before the next move
      this.host.removeEventListener('mousemove', showOnFirstMove, outerElementsFirst);
      this.showAsInnermost();
    };
    this.host.addEventListener('mouseenter', () =>
      this.host.addEventListener('mousemove', showOnFirstMove, outerElementsFirst),
    );
    this.host.addEventListener('mouseleave', () => {
      this.host.removeEventListener('mousemove', showOnFirstMove, outerElementsFirst);
      this.endHover();
    });
  }

  private listenToFocus(): void {
    this.host.addEventListener('focusin', () => {
      this.isShownByFocus = !this.isTooltipDisabled;
      this.showIfEnabled();
    });
    this.host.addEventListener('focusout', () => {
      this.isShownByFocus = false;
      this.hideUnlessFocused();
    });
  }

  ngOnChanges(changes: SimpleChanges): void {
    this.applyShownInput();
    if (this.appTooltipDisabled) this.hide();
    if (this.state.name !== 'shown') return;
    const { bubble } = this.state;
    if (changes['appTooltip']) this.setText(bubble);
    bubble.setInput('variant', this.appTooltipVariant ?? 'default');
  }

  private applyShownInput(): void {
    const isShownByInput = this.appTooltipShown && !this.isTooltipDisabled;
    if (isShownByInput === this.wasShownByInput) return;
    this.wasShownByInput = isShownByInput;
    if (isShownByInput) this.show();
    else if (this.appTooltipMode === 'manual') this.hide();
  }

  ngOnDestroy(): void {
    this.endHover();
    this.hide();
  }

  private showAsInnermost(): void {
    const outerTooltips = hoveredTooltips.filter(
      ({ host }) => host !== this.host && host.contains(this.host),
    );
    hoveredTooltips = [...outerTooltips, this];
    outerTooltips.at(-1)?.hide();
    this.show();
  }

  private endHover(): void {
    this.hideUnlessFocused();
    const wasInnermost = hoveredTooltips.at(-1) === this;
    if (!wasInnermost) return;
    hoveredTooltips.pop();
    const outerTooltip = hoveredTooltips.at(-1);
    if (outerTooltip?.host.matches(':hover')) outerTooltip.showIfEnabled();
  }

  private showIfEnabled(): void {
    if (!this.isTooltipDisabled) this.show();
  }

  private hideUnlessFocused(): void {
    if (!this.isShownByFocus) this.hide();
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
    const canStillBeShown = !this.isTooltipDisabled && this.host.checkVisibility();
    if (!canStillBeShown) {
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
    this.applyStylesOfHost(bubble);
    this.placeBubble(element);
    this.startPositionUpdates(element);
  }

  private startPositionUpdates(bubble: HTMLElement): void {
    const interval = this.appTooltipPositionUpdateInterval;
    const intervalInMs = interval === 'frame' ? frameDurationMs : interval;
    this.positionObserver ??= new PositionObserver();
    this.positionObserver.start(this.host, () => this.updatePosition(bubble), { intervalInMs });
  }

  hide(): void {
    const previousState = this.state;
    // Changes the state immediately, because the pointer may return while the bubble is fading out.
    this.state = { name: 'hidden' };
    if (previousState.name === 'pending') clearTimeout(previousState.timer);
    if (previousState.name === 'shown') this.removeBubble(previousState.bubble);
  }

  private removeBubble(bubble: ComponentRef<TooltipComponent>): void {
    this.positionObserver?.stop();
    const element: HTMLElement = bubble.location.nativeElement;
    element.classList.add('leaving');
    const animations = element.getAnimations({ subtree: true });
    const animationEnds = animations.map(({ finished }) => finished);
    void Promise.allSettled(animationEnds).then(() => bubble.destroy());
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
   * Lets a component style the content of its tooltips. By default, Angular applies the styles of a
   * component only to the elements in its own template.
   */
  private applyStylesOfHost(bubble: ComponentRef<TooltipComponent>): void {
    const styleAttribute = this.host
      .getAttributeNames()
      .find((name) => name.startsWith('_ngcontent-'));
    if (!styleAttribute) return;
    const bubbleElement: HTMLElement = bubble.location.nativeElement;
    bubbleElement.setAttribute(styleAttribute, '');
    const textElement = bubble.instance.tooltipTextElement()?.nativeElement;
    if (!textElement) return;
    for (const element of [textElement, ...textElement.querySelectorAll('*')]) {
      element.setAttribute(styleAttribute, '');
    }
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
    setSide(this.appTooltipPosition);
    const bubbleSizeWithGap = bubble.getBoundingClientRect();
    const { top, left, width, height } = this.host.getBoundingClientRect();
    const isInlineElement = this.host.clientHeight === 0;
    const heightWithoutBorders = isInlineElement ? height : this.host.clientHeight;
    const place = placeTooltip({
      host: { top, left, width, height: heightWithoutBorders },
      bubble: bubbleSizeWithGap,
      position: this.appTooltipPosition,
      alignment: this.appTooltipAlignment,
      window: { width: window.innerWidth, height: window.innerHeight },
      pageMargin: readPageMargin(),
    });
    setSide(place.side);
    bubble.style.top = `${place.top}px`;
    bubble.style.left = `${place.left}px`;
  }
}

function readPageMargin(): number {
  const root = document.querySelector('app-root');
  if (!root) return 0;
  const margin = getComputedStyle(root).getPropertyValue('--app-horizontal-padding');
  return parseInt(margin, 10) || 0;
}
