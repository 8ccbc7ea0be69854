/*
 * Gathers notices on one page: a header notification for each level, then a grid with local
 * notifications, a load failure, empty results, a panel heading and the supervisor badge. One
 * filler sentence feeds both sorts of notification, and the local error shows it twice in a row as
 * a longer sample.
 */
import { Component } from '@angular/core';
import { SupervisorBadgeComponent } from '@data/roles/supervisor-badge.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import { HeaderNotificationItemComponent } from '@ui-kit/header-notification/header-notification-item.component';
import { LocalNotificationComponent } from '@ui-kit/page-notification/local-notification.component';
import { PanelHeadingComponent } from '@ui-kit/widget/panel-heading.component';
import { fillerSentence } from './filler';

/**
 * The ng-container carries the text attribute without adding an element of its own around the
 * sentence. The grid's eight children fill rows of three, three and two, and minmax(0, 1fr) lets a
 * column shrink below the width of its content.
 */
@Component({
  selector: 'app-notices-demo',
  imports: [
    HeaderNotificationItemComponent,
    LoadFailureComponent,
    LocalNotificationComponent,
    NotFoundResultComponent,
    PanelHeadingComponent,
    SupervisorBadgeComponent,
  ],
  template: `
    <h2>Notices</h2>
    @for (level of levels; track level) {
      <app-header-notification-item [level]="level"
        ><ng-container text>{{ text }}</ng-container></app-header-notification-item
      >
    }
    <div class="demo-panel light columns">
      <app-local-notification kind="info" [content]="text" />
      <app-local-notification kind="warning" [content]="text" />
      <app-local-notification kind="error" [content]="text.repeat(2)" />
      <app-load-failure />
      <app-not-found-result />
      <app-not-found-result size="small" />
      <app-panel-heading text="Heading of a panel" />
      <app-supervisor-badge />
    </div>
  `,
  styles: `
    .columns {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      margin-top: 16px;
    }
  `,
})
export class NoticesDemoComponent {
  protected readonly text = fillerSentence;
  /**
   * Each level is also the track key of the loop, so the entries must stay distinct. The literal
   * types keep a plain string from reaching the level input.
   */
  protected readonly levels = ['Info', 'Warning', 'Error'] as const;
}
