import { inject, InjectionToken, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RoutePaths } from '@core/routing/route-paths.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import type { RecordNavigation } from '@widgets/recordings/record-player.model';
import { combineLatest, map } from 'rxjs';

/**
 * The route, tab and id of the open conversation. When a recording is played, the player uses them
 * for the link back to the conversation.
 */
export const OPEN_CONVERSATION = new InjectionToken<Signal<RecordNavigation | undefined>>(
  'open-conversation',
  {
    factory: () => {
      const query = inject(InteractionsQuery);
      return toSignal(
        combineLatest([query.selectActiveId(), query.selectActiveTab()]).pipe(
          map(([id, tab]) =>
            id === null ? undefined : { id, tab, routerTarget: ['/', RoutePaths.agentWorkplace] },
          ),
        ),
      );
    },
  },
);
