import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { InteractionsDraftController } from '@data/interactions/interactions-draft.controller';
import { InteractionsQuery } from '@data/interactions/interactions.query';

/** Asks for confirmation before the user leaves the page with unsent files. */
export const AgentWorkplaceDeactivateGuard: CanDeactivateFn<unknown> = () => {
  const activeId = inject(InteractionsQuery).getActiveId();
  return activeId === null || inject(InteractionsDraftController).exitFromInteraction(activeId);
};
