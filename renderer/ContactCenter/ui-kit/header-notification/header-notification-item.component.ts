import { booleanAttribute, Component, inject, input } from '@angular/core';
import type {
  HeaderNotificationLevel,
  HeaderNotificationType,
} from '@core/notices/header-notification.model';
import { HeaderNotificationsService } from '@core/notices/header-notifications.service';
import {
  IconCloseComponent,
  IconDangerComponent,
  IconInfoComponent,
} from '@ui-kit/icons/icons.component';

/**
 * A notice above the header or above part of a page. Add the `text` attribute to the message, and
 * the `action` attribute to a button or link beside it.
 */
@Component({
  selector: 'app-header-notification-item',
  imports: [IconCloseComponent, IconDangerComponent, IconInfoComponent],
  templateUrl: './header-notification-item.component.html',
  styleUrl: './header-notification-item.component.scss',
  host: {
    role: 'status',
    '[class]': 'level().toLowerCase()',
    '[class.dark]': `level() !== 'Warning'`,
    '[class.light]': `level() === 'Warning'`,
  },
})
export class HeaderNotificationItemComponent {
  private readonly headerNotificationsService = inject(HeaderNotificationsService);

  readonly level = input<HeaderNotificationLevel>('Info');
  /** The kind of notice to remove when the user clicks the close button. */
  readonly type = input<HeaderNotificationType>();
  readonly drawClose = input(true, { transform: booleanAttribute });

  protected close(): void {
    const type = this.type();
    if (type) this.headerNotificationsService.emitClose(type);
  }
}
