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

/**
 * A field that shows the chosen value and opens a menu. The value is the content of this element.
 */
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

  /**
   * Makes `ContentEmptyDirective` check the value again. When the parent component changes the
   * value, Angular calls this hook, but not the same hook of the directive.
   */
  ngAfterContentChecked(): void {
    this.value()?.ngAfterContentChecked();
  }
}
