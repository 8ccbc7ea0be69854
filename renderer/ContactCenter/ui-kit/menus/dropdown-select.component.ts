import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, ElementRef, inject, input, viewChild } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import type { MatMenuPanel } from '@angular/material/menu';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { EMPTY, type Observable, switchMap } from 'rxjs';
import { MatMenuCenterDirective } from './mat-menu-center.directive';

/**
 * A button that shows the chosen value and opens a menu. Put the label and the value into separate
 * `span` elements.
 */
@Component({
  selector: 'app-dropdown-select',
  imports: [
    CutTextDirective,
    IconChevronDownComponent,
    IconCloseComponent,
    MatMenuCenterDirective,
    NgTemplateOutlet,
  ],
  templateUrl: './dropdown-select.component.html',
  styleUrl: './dropdown-select.component.scss',
  host: { '[class]': 'theme()' },
})
export class DropdownSelectComponent {
  /** Without a menu, the button only shows the value. */
  readonly menu = input<MatMenuPanel | null>(null);
  readonly menuCenter = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly buttonTestId = input<string>();
  /** When this observable emits, the menu closes. */
  readonly closeMenu = input<Observable<unknown>>();
  /** Whether the button is slimmer and has a border in the background colour. */
  readonly margined = input(false, { transform: booleanAttribute });
  readonly theme = input<'light' | 'dark'>('light');

  private readonly trigger = viewChild(MatMenuCenterDirective);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The width of the button in px. Parent components make the menu just as wide. */
  get width(): number {
    return this.element.offsetWidth;
  }

  constructor() {
    toObservable(this.closeMenu)
      .pipe(
        switchMap((closeRequests$) => closeRequests$ ?? EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.trigger()?.closeMenu());
  }
}
