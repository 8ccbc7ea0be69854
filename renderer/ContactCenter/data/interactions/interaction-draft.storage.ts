import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { WINDOW } from '@core/platform/window';
import { assertDefined } from '@core/utils/value-utils.model';
import { filter, fromEvent, map, type Observable } from 'rxjs';
import {
  draftKey,
  parseInteractionDraft,
  readInteractionDraft,
  removeInteractionDraft,
  toInteractionDraft,
  writeInteractionDraft,
} from './interaction-storage.model';
import type { InteractionDraft } from './interaction.model';

export type DraftChange = {
  id: string;
  previousDraft?: InteractionDraft;
  newDraft?: InteractionDraft;
};

/** Stores the text of unsent messages in the browser, separately for each user. */
@Service()
export class InteractionDraftStorage {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storage = inject(StorageService).getStorage();
  /** Emits when another window changes or removes a draft. */
  readonly changesInOtherWindows$: Observable<DraftChange> = fromEvent<StorageEvent>(
    inject(WINDOW),
    'storage',
  ).pipe(
    filter(({ key }) => !!key?.startsWith(this.prefix)),
    map(({ key, oldValue, newValue }) => ({
      id: key?.slice(this.prefix.length) ?? '',
      previousDraft: parseInteractionDraft(oldValue),
      newDraft: parseInteractionDraft(newValue),
    })),
  );

  getDraft(id: string): InteractionDraft | undefined {
    return toInteractionDraft(readInteractionDraft(id, this.userGuid, this.storage));
  }

  /** Returns the ids of all interactions that have a draft. */
  listIds(): string[] {
    const keys = this.storage.listKeys().filter((key) => key.startsWith(this.prefix));
    return keys.map((key) => key.slice(this.prefix.length));
  }

  setDraft(id: string, { message, date, number }: InteractionDraft): void {
    const draft = { id, message, date: date.toISOString(), clientNumber: number };
    writeInteractionDraft(draft, this.userGuid, this.storage);
  }

  removeDraft(id: string): void {
    removeInteractionDraft(id, this.userGuid, this.storage);
  }

  /**
   * Moves a draft to another interaction, and appends it to any draft that is already there.
   * Returns the resulting draft.
   */
  moveDraft(fromId: string, toId: string): InteractionDraft | undefined {
    const movedDraft = this.getDraft(fromId);
    const existingDraft = this.getDraft(toId);
    this.removeDraft(fromId);
    // A draft without text contains only the typed number, which the client already has.
    if (!movedDraft?.message) return existingDraft;
    const message = existingDraft?.message
      ? `${existingDraft.message}\n${movedDraft.message}`
      : movedDraft.message;
    const joinedDraft = { ...movedDraft, message };
    this.setDraft(toId, joinedDraft);
    return joinedDraft;
  }

  private get prefix(): string {
    return draftKey('', this.userGuid);
  }

  // The profile is always defined here, because it is loaded before the first interaction.
  private get userGuid(): string {
    return assertDefined(this.configStateQuery.getValue().profile, 'No user is signed in').userGuid;
  }
}
