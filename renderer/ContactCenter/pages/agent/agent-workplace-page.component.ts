/*
 * Puts the parts of the workplace together and decides when the enlarged softphone may cover the
 * contact. The softphone's size is kept in a signal here, and the contact's writing state is read
 * from a directive in the template; one computed value joins the two. Opening the page also
 * reports a page view and starts a service that lives as long as the page.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { WritingDirective } from '@ui-kit/directives/writing.directive';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { ContactInfoComponent } from '@widgets/contact-card/contact-info.component';
import { SupervisorStatisticsComponent } from '@widgets/statistics/supervisor-statistics.component';
import { ImageGalleryComponent } from '@widgets/conversation/gallery/image-gallery.component';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { CommunicationThreadComponent } from '@widgets/conversation/thread/communication-thread.component';
import { ContactsListComponent } from './contacts-list/contacts-list.component';
import { OpeningService } from './opening/opening.service';

/**
 * The agents' main page, with the list of conversations, the open conversation, the contact and the
 * softphone.
 */
@Component({
  selector: 'app-agent-workplace-page',
  imports: [
    CommunicationThreadComponent,
    ContactInfoComponent,
    ContactsListComponent,
    ImageGalleryComponent,
    RecordPlayerComponent,
    SupervisorStatisticsComponent,
    WebphoneComponent,
    WritingDirective,
  ],
  providers: [OpeningService],
  templateUrl: './agent-workplace-page.component.html',
  styleUrl: './agent-workplace-page.component.scss',
})
export class AgentWorkplacePageComponent {
  /**
   * Asked once, when the page is created.
   */
  protected readonly isSupervisor = inject(AccessControlService).isAllowed(
    'view',
    'contactcenter:supervisor',
  );
  private readonly webphoneState = signal<WebphoneItemSize>('small');
  /**
   * Can be read only after the template has been rendered, since a required query throws before
   * that. With the initial size 'small', `isContactCovered` stops at its first condition and
   * doesn't touch it.
   */
  private readonly contact = viewChild.required(WritingDirective);
  /**
   * Whether the expanded softphone covers the contact. The contact stays visible while the user is
   * editing it.
   */
  protected readonly isContactCovered = computed(
    () => this.webphoneState() === 'large' && !this.contact().isWriting(),
  );

  constructor() {
    inject(AnalyticsScreen).value = AnalyticsScreenName.AWS;
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.AWS);
    // Nothing here uses the instance, but a service provided by the component is created only when
    // it is injected. Without this line its constructor might not run.
    inject(OpeningService);
  }

  protected changeWebphoneState(state: WebphoneItemSize): void {
    this.webphoneState.set(state);
  }
}
