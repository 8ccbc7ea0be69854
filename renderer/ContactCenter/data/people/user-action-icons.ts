import type { Type } from '@angular/core';
import {
  IconChangePasswordComponent,
  IconCopyComponent,
  IconEyeComponent,
  IconPencilComponent,
  IconResetPasswordComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import type { UserAction } from '../users/user-actions.model';

export const userActionIcons: Readonly<Partial<Record<UserAction, Type<unknown>>>> = {
  edit: IconPencilComponent,
  copy: IconCopyComponent,
  supervise: IconEyeComponent,
  'reset-password': IconResetPasswordComponent,
  'change-password': IconChangePasswordComponent,
  delete: IconTrashComponent,
};
