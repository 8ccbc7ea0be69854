import { CdkConnectedOverlay, type ConnectedOverlayPositionChange } from '@angular/cdk/overlay';
import {
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { delay, Subject } from 'rxjs';
import { DropdownFilterButtonComponent } from './dropdown-filter-button.component';
import { type EmptyChoice, FilterPopupComponent, noSearchResults } from './filter-popup.component';

/**
 * The horizontal offset of a large popup in px. The chip is wider while a filter is applied, so the
 * offset is larger.
 */
const largePopupOffset = { withoutValue: 100, withValue: 134 };
const defaultPopupWidth = 320;

/**
 * A chip that opens a filter popup. The parent component stores the search text and the selection.
 * Add the `dropdown-icon` attribute to the chip's icon. All other content appears in the popup. The
 * class `custom-width` allows a wider popup.
 */
@Component({
  selector: 'app-dropdown-filter',
  imports: [CdkConnectedOverlay, DropdownFilterButtonComponent, FilterPopupComponent],
  templateUrl: './dropdown-filter.component.html',
  styleUrl: './dropdown-filter.component.scss',
})
export class DropdownFilterComponent {
  readonly text = input<string>();
  readonly isSearch = input(false, { transform: booleanAttribute });
  readonly searchPlaceholder = input('Search...');
  readonly searchText = input<string | null>();
  readonly applyDisabled = input(true, { transform: booleanAttribute });
  /** Whether the user has applied a filter value. If so, the chip has a reset button. */
  readonly isCustomValue = input(true, { transform: booleanAttribute });
  readonly primaryView = input(false, { transform: booleanAttribute });
  /** The width in px. */
  readonly popupWidth = input(defaultPopupWidth);
  readonly isEmpty = input(false, { transform: booleanAttribute });
  readonly indicateOnboarding = input(false, { transform: booleanAttribute });
  readonly onboardingTitle = input<string>();
  readonly onboardingText = input('');
  readonly buttonTooltip = input<string>();
  readonly idTest = input<string>();
  readonly applyWarning = input(false, { transform: booleanAttribute });
  readonly applyWarningText = input('');
  readonly loading = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly searchTextChange = output<string>();
  readonly undoChanges = output();
  readonly clear = output();
  readonly menuOpened = output<boolean>();
  private readonly applied$ = new Subject<true>();
  /** Emits after the popup has closed. Otherwise a slow filter would keep the popup open. */
  readonly apply = outputFromObservable(this.applied$.pipe(delay(0)));

  protected readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly popup = viewChild<unknown, ElementRef<HTMLElement>>(FilterPopupComponent, {
    read: ElementRef,
  });
  protected readonly isOpen = signal(false);
  /** The free space above or below the chip in px, whichever is larger. */
  protected readonly freeHeight = signal(0);
  protected readonly isLarge = computed(() => this.popupWidth() > defaultPopupWidth);
  protected readonly overlay = computed(() => {
    const { withValue, withoutValue } = largePopupOffset;
    const largeOffset = this.isCustomValue() ? withValue : withoutValue;
    return {
      origin: this.element,
      hasBackdrop: true,
      backdropClass: 'cdk-overlay-transparent-backdrop',
      lockPosition: true,
      push: true,
      viewportMargin: 8,
      offsetX: this.isLarge() ? largeOffset : 0,
    };
  });
  protected readonly empty = computed((): EmptyChoice | null => {
    if (this.loading() || !this.isEmpty()) return null;
    return this.searchText() ? noSearchResults : { title: 'No filter options found' };
  });

  /** Closes the popup and emits `apply`, like a click on the "Apply" button. */
  applyChanges(): void {
    this.close();
    this.applied$.next(true);
  }

  protected open(): void {
    const { top, bottom } = this.element.nativeElement.getBoundingClientRect();
    const heightAbove = top;
    const heightBelow = window.innerHeight - bottom;
    this.freeHeight.set(Math.max(heightAbove, heightBelow));
    this.isOpen.set(true);
    this.menuOpened.emit(true);
  }

  protected close(): void {
    if (!this.isOpen()) return;
    this.isOpen.set(false);
    this.menuOpened.emit(false);
    this.focusChip();
  }

  /**
   * Keeps the height constant if the popup is above its chip, so that the search field doesn't move
   * when a search removes rows.
   */
  protected keepHeight({ connectionPair }: ConnectedOverlayPositionChange): void {
    const popup = this.popup()?.nativeElement;
    if (!popup || connectionPair.originY === 'bottom') return;
    popup.style.minHeight = `${popup.offsetHeight}px`;
  }

  protected cancelChanges(): void {
    this.close();
    this.undoChanges.emit();
  }

  protected reset(): void {
    this.close();
    this.focusChip(); // The focused reset button is about to disappear
    this.clear.emit();
  }

  private focusChip(): void {
    this.element.nativeElement.querySelector('button')?.focus();
  }
}
