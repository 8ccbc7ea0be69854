import type { Type } from '@angular/core';
import {
  IconChangePasswordComponent,
  IconCopyComponent,
  IconEyeComponent,
  IconPencilComponent,
  IconResetPasswordComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import type { OfferedUserAction } from '../users/user-actions.model';

export const userActionIcons: Readonly<Record<OfferedUserAction, Type<unknown>>> = {
  edit: IconPencilComponent,
  copy: IconCopyComponent,
  supervise: IconEyeComponent,
  'reset-password': IconResetPasswordComponent,
  'change-password': IconChangePasswordComponent,
  delete: IconTrashComponent,
};
