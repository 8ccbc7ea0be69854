import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatMenu, MatMenuTrigger } from '@angular/material/menu';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { fromEvent, map, merge, type Subscription } from 'rxjs';
import { getOnboardingData, type OnboardingData } from './feature-hints.model';
import { IconOnboardingComponent } from './icon-onboarding.component';

/** The distance between a menu and the panel beside it. */
const gapPx = 8;

const isFocusVisible = (target: EventTarget | null): boolean =>
  target instanceof Element && target.matches(':focus-visible');

/**
 * An icon beside a new feature. Hovering or focusing it opens a panel that explains the feature.
 * The classes `color-menu`, `color-dark` and `color-accent` adapt it to the background, and
 * `size-16` makes it smaller.
 */
@Component({
  selector: 'app-onboarding',
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    IconOnboardingComponent,
    MatMenu,
    MatMenuTrigger,
    PopupBodyDirective,
  ],
  templateUrl: './onboarding.component.html',
  styleUrl: './onboarding.component.scss',
  host: {
    '[class.color-menu]': `color() === 'light'`,
    // The hint is often inside a button, which must not react to clicks on the hint.
    '(click)': '$event.stopPropagation()',
  },
})
export class OnboardingComponent {
  /** The id of a hint in `app.config`, which defines the hint's text and when to show the hint. */
  readonly featureId = input<string>();
  readonly title = input<string>();
  /** Can contain HTML. */
  readonly text = input('');
  /**
   * A change to true opens the panel, and a change to false closes it. Hovering or focusing the
   * icon always opens the panel.
   */
  readonly showTooltip = input<boolean | null>(null);
  readonly color = input('light');

  private readonly config = inject(WINDOW_CONFIG);
  private readonly hoverHost = viewChild(DropdownHoverHostDirective);
  /** A button or link around the hint. Focusing it opens the panel. */
  protected readonly surroundingButton = signal<Element | null>(null);
  protected readonly isInMenu = signal(false);
  private readonly trigger = viewChild(MatMenuTrigger);
  private readonly limits = inject(ConfigStateQuery).selectSignal(
    ({ subscriptionLimits }) => subscriptionLimits,
  );
  protected readonly data = computed((): OnboardingData => {
    const [featureId, title, text] = [this.featureId(), this.title(), this.text()];
    const limits = featureId && this.limits();
    const data = limits
      ? getOnboardingData(limits, this.config, featureId)
      : { show: !!(title || text) };
    return { title, text, ...data };
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => this.surroundingButton.set(host.closest('button, a')));
    effect((onCleanup) => {
      const subscription = this.openPanelOnFocus(this.surroundingButton() ?? host);
      onCleanup(() => subscription.unsubscribe());
    });
    effect(() => this.placePanelBesideMenu());
    effect(() => {
      const isShown = this.showTooltip();
      if (isShown === true) this.hoverHost()?.openWithoutFocus();
      if (isShown === false) this.trigger()?.closeMenu();
    });
  }

  private openPanelOnFocus(element: Element): Subscription {
    const isFocused$ = merge(
      fromEvent(element, 'focusin').pipe(map(({ target }) => isFocusVisible(target))),
      fromEvent(element, 'focusout').pipe(map(() => false)),
    );
    return isFocused$.subscribe((isFocused) => {
      if (isFocused) this.hoverHost()?.enterButton();
      else this.hoverHost()?.leaveButton();
    });
  }

  /** Opens the panel beside the menu. Below the icon, it would cover the next menu entries. */
  private placePanelBesideMenu(): void {
    const trigger = this.trigger();
    const menuEntry = this.surroundingButton();
    const menu = menuEntry?.closest('[role=menu]');
    this.isInMenu.set(!!menu);
    if (!trigger || !menu) return;
    const getPanelPosition = () => ({
      x: menu.getBoundingClientRect().right + gapPx,
      y: menuEntry?.getBoundingClientRect().top,
    });
    // Overrides a private method, because Angular Material has no public API for the panel's
    // position. If an update removes the method, the panel opens below the icon.
    Reflect.set(trigger, '_getOverlayOrigin', getPanelPosition);
  }
}
