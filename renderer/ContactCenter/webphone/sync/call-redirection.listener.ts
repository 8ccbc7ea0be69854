import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { isClientConversation, isTalking } from '../calls/call-rules.model';
import { newCalls } from '../calls/call-stream.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { EMPTY, filter, switchMap } from 'rxjs';

/**
 * Whether the user is dialling or talking to a client. An intercepted call counts only when the
 * user is connected, because the platform may refuse the interception.
 */
const hasClient = (call: WebphoneCall): boolean =>
  isClientConversation(call) && (call.supervision.command !== 'Intercept' || isTalking(call));

/**
 * Switches from the supervisor page to the agent page when the user dials or talks to a client. The
 * agent page then shows the client's conversation.
 */
@Service()
export class CallRedirectionListener {
  private readonly router = inject(Router);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly destroyRef = inject(DestroyRef);

  init(): void {
    const calls$ = this.webphoneCallQuery.selectAll({ filterBy: hasClient });
    // Ignore calls that started before the user opened the supervisor page. Otherwise they would
    // send the user straight back to the agent page.
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        switchMap(({ urlAfterRedirects }) =>
          urlAfterRedirects.startsWith(`/${RoutePaths.supervisorWorkplace}`)
            ? calls$.pipe(newCalls())
            : EMPTY,
        ),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.router.navigate([RoutePaths.agentWorkplace]));
  }
}
