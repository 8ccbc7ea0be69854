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

export type DraftChange = { id: string; before?: InteractionDraft; after?: InteractionDraft };

/** Stores the unsent messages of the signed-in user. */
@Service()
export class InteractionDraftStorage {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storage = inject(StorageService).getStorage();
  /** Emits what other windows write and send. */
  readonly otherChanges$: Observable<DraftChange> = fromEvent<StorageEvent>(
    inject(WINDOW),
    'storage',
  ).pipe(
    filter(({ key }) => !!key?.startsWith(this.prefix)),
    map(({ key, oldValue, newValue }) => ({
      id: key?.slice(this.prefix.length) ?? '',
      before: parseInteractionDraft(oldValue),
      after: parseInteractionDraft(newValue),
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

  /** Returns the resulting draft, in which an existing one precedes the moved one. */
  moveDraft(fromId: string, toId: string): InteractionDraft | undefined {
    const [draft, older] = [this.getDraft(fromId), this.getDraft(toId)];
    this.removeDraft(fromId);
    // A number without a text is no draft for the client who has it.
    if (!draft?.message) return older;
    const message = [older?.message, draft.message].filter(Boolean).join('\n');
    const joined = { ...draft, message };
    this.setDraft(toId, joined);
    return joined;
  }

  private get prefix(): string {
    return draftKey('', this.userGuid);
  }

  // The configuration is always loaded before the first interaction.
  private get userGuid(): string {
    return assertDefined(this.configStateQuery.getValue().profile, 'No user is signed in').userGuid;
  }
}
