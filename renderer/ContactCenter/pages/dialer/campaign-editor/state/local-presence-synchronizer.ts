import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { LocalPresenceScore } from '../../local-presence/local-presence.model';
import { LocalPresenceService } from '../../local-presence/local-presence.service';
import { CampaignEditorQuery } from './campaign-editor.query';

/**
 * Recalculates the coverage score for the phone numbers and the record list in the editor, even if
 * they aren't saved yet.
 */
@Service({ autoProvided: false })
export class LocalPresenceSynchronizer {
  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly localPresenceService = inject(LocalPresenceService);

  /**
   * Calculates a new coverage score. Returns null if there is nothing to calculate, or if a newer
   * calculation has started in the meantime. Shows errors to the user before throwing them.
   */
  async trySynchronize(): Promise<LocalPresenceScore | null> {
    const { generalSettings, recordLists } = await firstValueFrom(
      this.campaignEditorQuery.selectUpdate(),
    );
    const { businessNumbers = [] } = generalSettings;
    const [listId] = recordLists;
    if (!listId || businessNumbers.length === 0) {
      this.localPresenceService.invalidate();
      return null;
    }
    return this.localPresenceService.calculateLocalPresence(listId, businessNumbers);
  }
}
