import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { IANAZone, Settings } from 'luxon';
import { filter, firstValueFrom, map } from 'rxjs';
import { AccessUpdatesListener } from '@core/access-updates/access-updates.listener';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { toLoggedError } from '@core/http/logged-error.model';
import { isOnboardingUrl } from '@core/routing/onboarding.model';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { BulkInviteResultListener } from '@data/users/bulk-invite-result.listener';
import { InlineManualController } from '@data/walkthrough/inline-manual.controller';
import { HeaderComponent } from '@pages/shell/header.component';
import { blockCompositionKeys } from '@ui-kit/directives/composition-keys';
import { focusNextPane } from '@ui-kit/directives/panes';
import { focusElement, passFocusOn } from '@ui-kit/directives/pass-focus-on';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { ModalComponent } from '@ui-kit/modal/modal.component';
import { ToastNotificationsContainerComponent } from '@ui-kit/toasts/toast-notifications-container.component';
import { CallRedirectionListener } from '@webphone/sync/call-redirection.listener';

/**
 * The root component. Shows the header, toasts and dialogs around every page, and starts the
 * background listeners.
 */
@Component({
  selector: 'app-root',
  imports: [
    HeaderComponent,
    InlineLoaderMediumComponent,
    ModalComponent,
    RouterOutlet,
    ToastNotificationsContainerComponent,
  ],
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
  host: { '(document:keydown.f6)': 'goToNextPane($event)' },
})
export class AppComponent {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly accessUpdatesListener = inject(AccessUpdatesListener);
  private readonly bulkInviteResultListener = inject(BulkInviteResultListener);
  private readonly hubspotChatController = inject(HubspotChatController);
  private readonly inlineManualController = inject(InlineManualController);
  private readonly injector = inject(Injector);
  private readonly mainElement = viewChild.required<ElementRef<HTMLElement>>('main');

  protected readonly passFocusOn = passFocusOn;
  /** Undefined until the first page has opened. */
  protected readonly url = toSignal(
    inject(Router).events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => urlAfterRedirects),
    ),
  );
  protected readonly isOnboardingPageShowing = computed(() => isOnboardingUrl(this.url() ?? ''));
  /** False until the configuration has loaded, and in the workbench, which needs no login. */
  protected readonly isSignedIn = this.configStateQuery.selectSignal((config) =>
    Boolean(config.getValue().profile),
  );

  constructor() {
    Settings.defaultLocale = 'en-US';
    this.configStateQuery
      .select()
      .pipe(
        map(({ profile }) => profile?.timezone_id ?? ''),
        takeUntilDestroyed(),
      )
      .subscribe((timezone) => {
        // If the profile has no valid time zone, uses the computer's time zone.
        Settings.defaultZone = IANAZone.isValidZone(timezone) ? timezone : 'system';
      });
    blockCompositionKeys().pipe(takeUntilDestroyed()).subscribe();
    inject(CallRedirectionListener).init();
    this.bulkInviteResultListener.init();
    void this.startListeners();
  }

  protected goToNextPane(event: Event): void {
    event.preventDefault();
    focusNextPane();
  }

  /** Focuses the new page, unless the page or a dialog has already set the focus. */
  protected focusNewPage(): void {
    const isFirstPage = this.url() === undefined;
    if (isFirstPage) return; // The focus stays at the top, so that Tab first reaches the header.
    const focusMainElement = () => {
      const focusInPageOrDialog = document.activeElement?.closest('main *, .cdk-overlay-container');
      if (!focusInPageOrDialog) focusElement(this.mainElement().nativeElement);
    };
    afterNextRender(() => setTimeout(focusMainElement), { injector: this.injector });
  }

  private async startListeners(): Promise<void> {
    // If the configuration can't be loaded, `AuthGuard` redirects the user to the login page.
    const config = await firstValueFrom(this.configStateQuery.$config).catch(() => null);
    if (!config) return;
    this.accessUpdatesListener.init();
    // A manager who works on behalf of a tenant gets neither the support chat nor the guides.
    const isManagerActingForTenant = Boolean(config.managerInfo);
    if (isManagerActingForTenant) return;
    const results = await Promise.allSettled([
      this.hubspotChatController.init(),
      this.inlineManualController.init(),
    ]);
    for (const result of results) {
      if (result.status === 'fulfilled') continue;
      const reason = toLoggedError(result.reason);
      console.warn('[AppComponent.startListeners]: No chat or guides', reason);
    }
  }
}
