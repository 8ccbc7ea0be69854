import { booleanAttribute, Component, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { IconCloseComponent } from '@ui-kit/icons/icons.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';

/**
 * The chip for a filter. Add the `dropdown-icon` attribute to its icon and the `dropdown-title`
 * attribute to its text.
 */
@Component({
  selector: 'app-dropdown-filter-button',
  imports: [IconCloseComponent, MatTooltip, OnboardingComponent],
  templateUrl: './dropdown-filter-button.component.html',
  styleUrl: './dropdown-filter-button.component.scss',
  host: {
    '[class]': 'appearance()',
    '[class.active]': 'isActive()',
    '[class.filtered]': 'isCloseShown() && !disabled()',
  },
})
export class DropdownFilterButtonComponent {
  readonly appearance = input<'primary' | 'secondary'>('secondary');
  readonly isActive = input(false, { transform: booleanAttribute });
  /** Whether a filter is applied. If so, the chip has a reset button. */
  readonly isCloseShown = input(false, { transform: booleanAttribute });
  readonly resetLabel = input('Reset');
  /** Whether the chip opens a dialog, or shows and hides a panel on the page. */
  readonly opens = input<'dialog' | 'panel'>('dialog');
  readonly indicateOnboarding = input(false, { transform: booleanAttribute });
  readonly onboardingTitle = input<string>();
  readonly onboardingText = input('');
  readonly idTest = input<string>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltip = input<string>();

  readonly buttonClick = output<MouseEvent>();
  readonly closeClick = output<MouseEvent>();
}
