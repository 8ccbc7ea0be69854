import { FormsModule } from '@angular/forms';
import { MatTooltip } from '@angular/material/tooltip';
import { PhoneNumberInputDirective } from '@core/forms/phone-number-input.directive';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { AutoFocusDirective } from '@ui-kit/directives/auto-focus.directive';
import { OutsideClickDirective } from '@ui-kit/directives/outside-click.directive';
import {
  IconCancelComponent,
  IconCheckComponent,
  IconCloseComponent,
  IconInfoComponent,
  IconLockComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { InputErrorComponent } from './input-error.component';

/** The imports for the template that all text inputs share. */
export const inputFieldImports = [
  AutoFocusDirective,
  CutTextDirective,
  FormsModule,
  IconCancelComponent,
  IconCheckComponent,
  IconCloseComponent,
  IconInfoComponent,
  IconLabelDirective,
  IconLockComponent,
  IconTrashComponent,
  InputErrorComponent,
  MatTooltip,
  OutsideClickDirective,
  PhoneNumberInputDirective,
  TooltipDirective,
] as const;
