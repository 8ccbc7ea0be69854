import { booleanAttribute, Component, input, output } from '@angular/core';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The card of the workplaces' columns. It only asks to be closed or brought forward; its host acts. */
@Component({
  selector: 'app-widget',
  imports: [ChevronComponent, IconLabelDirective, OptionsMenuComponent, TooltipDirective],
  templateUrl: './widget.component.html',
  styleUrl: './widget.component.scss',
  host: { '[class.blurred]': 'blurred()' },
})
export class WidgetComponent {
  /** The card stands on the lower edge of its column. */
  readonly bottom = input(false, { transform: booleanAttribute });
  /** Shows the placeholder in place of the content. */
  readonly empty = input(false, { transform: booleanAttribute });
  readonly closable = input(false, { transform: booleanAttribute });
  /** The card steps back behind another one. */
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
