import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { LocalPresenceScore } from '../../local-presence/local-presence.model';
import { LocalPresenceService } from '../../local-presence/local-presence.service';
import { CampaignEditorQuery } from './campaign-editor.query';

/** Calculates the coverage for the edited campaign, including unsaved changes. */
@Service({ autoProvided: false })
export class LocalPresenceSynchronizer {
  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly localPresenceService = inject(LocalPresenceService);

  /** Returns null without numbers or a record list. Throws errors that the user has already seen. */
  async trySynchronize(): Promise<LocalPresenceScore | null> {
    const { generalSettings, recordLists } = await firstValueFrom(
      this.campaignEditorQuery.selectUpdate(),
    );
    const [listId] = recordLists;
    if (listId && generalSettings.businessNumbers?.length) {
      return this.localPresenceService.calculateLocalPresence(
        listId,
        generalSettings.businessNumbers,
      );
    }
    this.localPresenceService.invalidate();
    return null;
  }
}
