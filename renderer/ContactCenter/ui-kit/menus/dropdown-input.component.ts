import {
  type AfterContentChecked,
  booleanAttribute,
  Component,
  input,
  output,
  viewChild,
} from '@angular/core';
import { type MatMenuPanel, MatMenuTrigger } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import { ContentEmptyDirective } from '@ui-kit/directives/content-empty.directive';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

/** Looks like a field; it shows the chosen value, its content, and opens the menu to choose from. */
@Component({
  selector: 'app-dropdown-input',
  imports: [
    ContentEmptyDirective,
    CutTextDirective,
    IconChevronDownComponent,
    IconCloseComponent,
    MatMenuTrigger,
    MatTooltip,
  ],
  templateUrl: './dropdown-input.component.html',
  styleUrl: './dropdown-input.component.scss',
})
export class DropdownInputComponent implements AfterContentChecked {
  readonly menu = input<MatMenuPanel | null>(null);
  readonly showResetButton = input(false, { transform: booleanAttribute });
  readonly placeholder = input<string>();

  readonly resetEvent = output();
  readonly menuOpened = output();
  readonly menuClosed = output();

  private readonly value = viewChild(ContentEmptyDirective);

  /** The value stands in the caller's template: it changes without a check of this one. */
  ngAfterContentChecked(): void {
    this.value()?.ngAfterContentChecked();
  }
}
