/*
 * Gathers what the player needs for one recording from the report row and the stores. The caller's
 * name comes from the users or from the interactions, depending on whether the caller is
 * identified by a guid or a phone number. The deletion state comes from the row itself or, failing
 * that, from `DeletedVoicemails`. All of it is computed, so a change in the row or the stores
 * reaches the player without extra calls.
 */
import { Component, computed, inject, input } from '@angular/core';
import { isGuid } from '@core/utils/guid-utils.model';
import { joinFullName } from '@core/utils/text-utils.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { UserDatePipe } from '@data/people/user-date.pipe';
import { UserIconComponent } from '@data/people/user-icon.component';
import type { LogCellValues } from '@data/reports/log-cells.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { IconDownloadComponent } from '@ui-kit/icons/icons.component';
import { CallRecordComponent } from '@widgets/recordings/call-record.component';
import { PlayerController } from '@widgets/recordings/player.controller';
import type { CallRecordData } from '@widgets/recordings/record-player.model';
import { CellMenuComponent } from './cell-menu.component';
import { DeletedVoicemails } from './deleted-voicemails';

/**
 * Plays a recording or voicemail, with a menu for downloading it. For a deleted voicemail, the menu
 * shows who deleted it.
 */
@Component({
  selector: 'app-record-cell',
  imports: [
    CallRecordComponent,
    CellMenuComponent,
    IconDownloadComponent,
    UserDatePipe,
    UserIconComponent,
  ],
  templateUrl: './record-cell.component.html',
  styleUrl: './record-cell.component.scss',
})
export class CallRecordCellComponent {
  readonly item = input.required<NonNullable<LogCellValues['recording']>>();
  readonly search = input('');

  private readonly deletedVoicemails = inject(DeletedVoicemails);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly playerController = inject(PlayerController);
  private readonly usersQuery = inject(UsersQuery);
  protected readonly getFullUserName = getFullUserName;

  private readonly requestGuid = computed(() => this.item().context.requestGuid.self);
  /** The client's number for inbound calls, and the calling user's guid for all other calls. */
  private readonly callerId = computed(() => {
    const { direction, contact, owner } = this.item().context;
    // An inbound call with a contact and an owner yields the contact. Any other direction yields
    // the owner, even if there is a contact.
    return (direction === 'Inbound' ? contact : owner) ?? '';
  });
  private readonly callingUser = this.usersQuery.selectSignal((users) =>
    users.getEntity(this.callerId()),
  );
  /**
   * A guid means the caller is a user, so the search by phone is skipped. If several interactions
   * share the number, the first one supplies the name.
   */
  private readonly client = this.interactionsQuery.selectSignal((interactions) =>
    isGuid(this.callerId()) ? undefined : interactions.getAllByPhone(this.callerId())[0],
  );

  /**
   * The result is falsy if the voicemail isn't deleted, and `record` turns that into its `deleted`
   * flag.
   */
  protected readonly deletion = computed(() => {
    const { voicemailDeleted, voiceMailDeleteByGuid, voiceMailDeleteByName } = this.item().self;
    // The row's own deletion date takes precedence, because it also brings the name of the person
    // who deleted the voicemail.
    if (voicemailDeleted) {
      return {
        date: voicemailDeleted,
        userGuid: voiceMailDeleteByGuid,
        name: voiceMailDeleteByName,
      };
    }
    const deletion = this.deletedVoicemails.find(this.requestGuid());
    // The check before the spread keeps a missing entry falsy. Spreading it directly would create
    // an object and mark every recording as deleted.
    return deletion && { ...deletion, name: '' };
  });
  /** The user who deleted the voicemail, even if that person has left the company. */
  protected readonly deletingUser = this.usersQuery.selectSignal((users) =>
    users.getEntity(this.deletion()?.userGuid ?? ''),
  );

  /**
   * The phone is the contact's number for every direction, while the name belongs to the caller.
   * For an outbound call, that means the client's number next to the name of the calling user.
   */
  protected readonly record = computed((): CallRecordData => {
    const { self, context } = this.item();
    // The client comes first, but is undefined whenever the caller id is a guid, so users still
    // get their own name.
    const caller = this.client() ?? this.callingUser();
    return {
      requestGuid: this.requestGuid(),
      url: self.url,
      phone: context.contact ?? '',
      name: joinFullName(caller?.first_name, caller?.last_name) || undefined,
      date: context.callStart.toJSDate(),
      duration: self.durationSeconds ?? 0,
      isVoicemail: self.voicemail,
      transcription: self.transcription,
      deleted: !!this.deletion(),
    };
  });

  /** If the download fails, `PlayerController` shows the error. */
  protected async downloadRecord(): Promise<void> {
    // Uses the same guid and URL as the player, so the download matches the recording in the cell.
    await this.playerController.downloadRecord(this.requestGuid(), this.record().url);
  }
}
