/*
 * Turns a contact id into the data for one row. The id selects an interaction from
 * InteractionsQuery, and view gathers from it the values for the template. Time, connection and
 * highlighting are separate signals, because they also depend on RowContextService and can change
 * while the interaction stays the same. A click goes out as selectContact; the row doesn't change
 * the selection itself.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  type Type,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatTooltip } from '@angular/material/tooltip';
import {
  getInteractionDisplayName,
  hasLastRequest,
} from '@data/interactions/interaction-rules.model';
import type { InteractionsTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import {
  isNewMessageInteraction,
  isPlaceholderId,
} from '@data/interactions/placeholder-interaction.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleComponent } from '@data/people/user-role.component';
import { BasicLabelComponent } from '@ui-kit/badges/basic-label.component';
import { CampaignBadgeComponent } from '@ui-kit/badges/campaign-badge.component';
import {
  IconArrowLeftComponent,
  IconBellComponent,
  IconEyeCrossedComponent,
  IconFileComponent,
  IconImageComponent,
  IconInboundCallComponent,
  IconMessageComponent,
  IconOutboundCallComponent,
  IconPauseComponent,
  IconPencilComponent,
  IconPhoneComponent,
  IconVoiceMailComponent,
} from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { switchMap } from 'rxjs';
import { getActivityMark, getRequestBadge, type RequestBadge } from './request-marks.model';
import {
  getFilesText,
  getRequestText,
  getRequestTime,
  isHiddenMessage,
  isHighlightedOnUnansweredTab,
} from './request-text.model';
import { RowContextService } from './row-context.service';

/**
 * The Record type requires a component for each icon name that getRequestBadge can return, so a
 * new name fails to compile until it is added here.
 */
const badgeIcons: Record<RequestBadge['icon'], Type<unknown>> = {
  text: IconMessageComponent,
  image: IconImageComponent,
  file: IconFileComponent,
  hidden: IconEyeCrossedComponent,
  voicemail: IconVoiceMailComponent,
  inbound: IconInboundCallComponent,
  outbound: IconOutboundCallComponent,
};

/** A row in the list, which shows a person and their last request. */
@Component({
  selector: 'app-contacts-list-item',
  imports: [
    BasicLabelComponent,
    CampaignBadgeComponent,
    IconArrowLeftComponent,
    IconBellComponent,
    IconPauseComponent,
    IconPencilComponent,
    IconPhoneComponent,
    InlineLoaderSComponent,
    MatTooltip,
    NgComponentOutlet,
    UserIconComponent,
    UserRoleComponent,
  ],
  templateUrl: './contacts-list-item.component.html',
  styleUrl: './contacts-list-item.component.scss',
})
export class ContactsListItemComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly rowContext = inject(RowContextService);

  readonly contactId = input.required<string>();
  readonly isSelected = input(false, { transform: booleanAttribute });
  /** Whether to show only the person, without the last request, as in the list of colleagues. */
  readonly hideInteraction = input(false, { transform: booleanAttribute });
  readonly currentTab = input<InteractionsTab>();
  readonly selectContact = output<string>();

  /**
   * switchMap drops the subscription to the previous contact when the id changes, so one row
   * component can serve different contacts over its life.
   */
  private readonly lastInteraction = toSignal(
    toObservable(this.contactId).pipe(
      switchMap((id) => this.interactionsQuery.selectInteractionWithInfo(id)),
    ),
  );
  /**
   * The interaction that the row shows. Undefined while `lastInteraction` still belongs to the
   * previous `contactId`.
   */
  private readonly interaction = computed(() => {
    const interaction = this.lastInteraction();
    return interaction?.id === this.contactId() ? interaction : undefined;
  });

  protected readonly badgeIcons = badgeIcons;
  /**
   * A draft takes precedence over the last request. For an unread 'Message' isUnread is true, but
   * with a draft isUnread, isCall and isHidden are false and isDraft is true. A draft also counts
   * as a request, except in a new message. Placeholder ids get an empty avatar name, so the avatar
   * isn't based on the placeholder's display name.
   */
  protected readonly view = computed(() => {
    const interaction = this.interaction();
    // Undefined tells the template that there is no data yet, either before the first load or just
    // after the id has changed.
    if (!interaction) return undefined;
    const name = getInteractionDisplayName(interaction);
    const { draft, lastRequestType, isLastRequestRead } = interaction;
    const isNewMessage = isNewMessageInteraction(interaction);
    return {
      id: interaction.id,
      name,
      nameForAvatar: isPlaceholderId(interaction.id) ? '' : name,
      colleagueGuid: interaction.userGuid,
      avatar: interaction.avatar,
      role: interaction.role,
      roleName: interaction.roleName,
      isLegacy: interaction.is_legacy === true,
      isNewMessage,
      hasRequest: hasLastRequest(interaction) || (!!draft && !isNewMessage),
      isAnswered: !interaction.unanswered,
      hasUnansweredBell: !!interaction.unanswered && !!interaction.accessedByCurrentUser,
      badge: getRequestBadge(interaction),
      mark: getActivityMark(interaction),
      isFromCampaign: interaction.lastRequestDirection === 'Outcamp',
      isDraft: !!draft,
      isCall: lastRequestType === 'Call' && !draft,
      isUnread: lastRequestType === 'Message' && !isLastRequestRead && !draft,
      isHidden: !draft && isHiddenMessage(interaction),
      filesText: getFilesText(interaction),
      text: getRequestText(interaction),
    };
  });
  /**
   * formatTime() returns a function, which is then applied to the time of the request. The
   * interaction may still be undefined here and is passed on as it is.
   */
  protected readonly time = computed(() =>
    this.rowContext.formatTime()(getRequestTime(this.interaction())),
  );
  /**
   * The double call first gets the current check from the row context and then applies it to this
   * interaction. Without an interaction the result is false.
   */
  protected readonly isTalking = computed(() => {
    const interaction = this.interaction();
    return !!interaction && this.rowContext.isConnected()(interaction);
  });
  protected readonly isHighlighted = computed(() => {
    const interaction = this.interaction();
    // Highlighting exists only on the Unanswered tab. Returning here also means that rows in other
    // tabs don't read lastUpdate and so aren't recalculated when it changes.
    if (this.currentTab() !== 'Unanswered' || !interaction) return false;
    // Compares the interaction with the last update of the list, so a row's highlight can change
    // after a refresh even if its own data doesn't.
    return isHighlightedOnUnansweredTab(interaction, this.rowContext.lastUpdate());
  });
  /** Whether the user started a new message and then opened another conversation. */
  protected readonly isUnfinished = computed(
    () => !!this.view()?.isNewMessage && !this.isSelected(),
  );

  protected select(id: string): void {
    // Clicking the open row again emits nothing, so the parent doesn't open the same conversation
    // twice.
    if (!this.isSelected()) this.selectContact.emit(id);
  }
}
