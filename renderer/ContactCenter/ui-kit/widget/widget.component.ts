import { booleanAttribute, Component, input, output } from '@angular/core';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * A card in a column of a workplace page. The parent component must handle the events for closing
 * the card and for bringing it to the front.
 */
@Component({
  selector: 'app-widget',
  imports: [ChevronComponent, IconLabelDirective, OptionsMenuComponent, TooltipDirective],
  templateUrl: './widget.component.html',
  styleUrl: './widget.component.scss',
  host: { '[class.blurred]': 'blurred()' },
})
export class WidgetComponent {
  /** Whether the card is at the lower edge of its column, where its corners aren't rounded. */
  readonly bottom = input(false, { transform: booleanAttribute });
  /** Whether the placeholder is shown instead of the content. */
  readonly empty = input(false, { transform: booleanAttribute });
  readonly closable = input(false, { transform: booleanAttribute });
  /** Whether the card is smaller and paler, because another card is in front of it. */
  readonly blurred = input(false, { transform: booleanAttribute });
  readonly disableSwitch = input(false, { transform: booleanAttribute });
  readonly optionsMenuButtonPosition = input<'right' | 'left'>('right');
  readonly options = input<readonly OptionsMenuOption[]>([]);
  readonly placeholderTitle = input<string>();
  readonly placeholderDescription = input<string>();

  readonly closeClick = output();
  readonly switchClick = output();

  protected requestSwitch(): void {
    if (!this.disableSwitch()) this.switchClick.emit();
  }
}
