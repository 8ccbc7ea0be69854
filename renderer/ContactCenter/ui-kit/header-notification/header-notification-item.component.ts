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
 * A notice above the header or above a part of a page. Mark the message with the attribute `text`, and a
 * button or link beside it with `action`.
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
  /** The kind of notice that the close button removes. */
  readonly type = input<HeaderNotificationType>();
  readonly drawClose = input(true, { transform: booleanAttribute });

  protected close(): void {
    const type = this.type();
    if (type) this.headerNotificationsService.emitClose(type);
  }
}
