import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { isClientConversation, isTalking } from '../calls/call-rules.model';
import { newCalls } from '../calls/call-stream.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { EMPTY, filter, switchMap } from 'rxjs';

/** The platform may refuse to intercept a call. Then the user stays with the others. */
const hasClient = (call: WebphoneCall): boolean =>
  isClientConversation(call) && (call.supervision.command !== 'Intercept' || isTalking(call));

/**
 * Leads from the supervisor's page to the agent's when the user begins to talk with a client. There,
 * that client opens.
 */
@Service()
export class CallRedirectionListener {
  private readonly router = inject(Router);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly destroyRef = inject(DestroyRef);

  init(): void {
    const calls$ = this.webphoneCallQuery.selectAll({ filterBy: hasClient });
    // Starts again with each visit, so that a call that was there before doesn't send the user back.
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
