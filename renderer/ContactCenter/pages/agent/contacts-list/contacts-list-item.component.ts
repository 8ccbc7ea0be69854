import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import {
  getInteractionDisplayName,
  hasLastRequest,
  isVoicemailInteraction,
} from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import {
  isNewMessageInteraction,
  isPlaceholderId,
} from '@data/interactions/placeholder-interaction.model';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import {
  IconPauseComponent,
  IconVoiceMailComponent,
  IconInboundCallComponent,
  IconMessageComponent,
  IconOutboundCallComponent,
} from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { UserIconComponent } from '@data/people/user-icon.component';
import { switchMap } from 'rxjs';
import { IconBellComponent } from '../icons/agent-icons.component';
import { formatRequestTime, getRequestText, isHiddenMessage } from './request-text.model';

/** One row: who it is, and what was last said. */
@Component({
  selector: 'app-contacts-list-item',
  imports: [
    IconBadgeComponent,
    IconBellComponent,
    IconInboundCallComponent,
    IconMessageComponent,
    IconOutboundCallComponent,
    IconPauseComponent,
    IconVoiceMailComponent,
    InlineLoaderSComponent,
    UserIconComponent,
  ],
  templateUrl: './contacts-list-item.component.html',
  styleUrl: './contacts-list-item.component.scss',
})
export class ContactsListItemComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);

  readonly contactId = input.required<string>();
  /** Of colleagues the list shows who they are, not what was said. */
  readonly hideInteraction = input(false);
  readonly showUnanswered = input(false);

  protected readonly interaction = toSignal(
    toObservable(this.contactId).pipe(
      switchMap((id) => this.interactionsQuery.selectInteractionWithInfo(id)),
    ),
  );
  protected readonly view = computed(() => {
    const interaction = this.interaction();
    // Of a deleted colleague nothing comes, and the row must not go on with somebody else.
    if (interaction?.id !== this.contactId()) return undefined;
    const name = getInteractionDisplayName(interaction);
    const { lastCallRealtimeStatus: status, lastCallState: state, lastRequestType } = interaction;
    const isMessage = lastRequestType === 'Message' || !!interaction.draft;
    const isVoicemail = !isMessage && isVoicemailInteraction(interaction);
    return {
      name,
      nameForAvatar: isPlaceholderId(interaction.id) ? '' : name,
      colleagueGuid: interaction.userGuid,
      avatar: interaction.avatar,
      hasRequest: hasLastRequest(interaction) || !!interaction.draft,
      isEmpty: !isNewMessageInteraction(interaction),
      isUnanswered: !!interaction.unanswered && !!interaction.accessedByCurrentUser,
      isDraft: !!interaction.draft,
      isMessage,
      isVoicemail,
      isInbound: interaction.lastRequestDirection === 'Inbound',
      isUnread: lastRequestType === 'Message' && !interaction.isLastRequestRead,
      isHidden: !interaction.draft && isHiddenMessage(interaction),
      status,
      isLive: status !== undefined,
      isMissed: status === undefined && (state === 'Missed' || isVoicemail),
      text: getRequestText(interaction),
      time: formatRequestTime(interaction.lastRequestTime),
    };
  });
}
