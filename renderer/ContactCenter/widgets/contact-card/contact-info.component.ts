import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatTooltip } from '@angular/material/tooltip';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { isSameList } from '@core/store/read-on-change';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { formatPhone } from '@core/utils/phone-utils.model';
import { delayFirstDefined } from '@core/utils/stream-operators.model';
import { toMailLink } from '@core/utils/text-utils.model';
import { deepEqual } from '@core/utils/object-utils.model';
import { ContactAccessService } from '@data/access/contact-access.service';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { type ContactField, hasContactMark } from '@data/interactions/contact-marks.model';
import { ContactsController } from '@data/interactions/contacts.controller';
import {
  getInteractionPhones,
  isColleagueInteraction,
  isPhoneChannel,
  mergeUserIntoInteraction,
} from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import {
  isNewContactId,
  isNewMessageId,
  NEW_CHANNEL_ID,
} from '@data/interactions/placeholder-interaction.model';
import { isSyntheticInteraction } from '@data/interactions/synthetic-interaction.model';
import { type NewClient, pickChangedParts, UnsavedTexts } from '@data/interactions/unsaved-texts';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleComponent } from '@data/people/user-role.component';
import { UsersQuery } from '@data/users/users.query';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import {
  IconExternalLinkComponent,
  IconMailComponent,
  IconPhoneComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { ModalService } from '@ui-kit/modal/modal.service';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { frameDurationMs } from '@ui-kit/theme/theme-constants.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { WidgetComponent } from '@ui-kit/widget/widget.component';
import { catchError, map, of, startWith, switchMap, tap } from 'rxjs';
import { CardCallsService } from './card-calls.service';
import { ClientAnalyticsService } from './client-analytics.service';
import { ContactCommentComponent } from './contact-comment.component';
import type { ContactCommentSource } from './contact-comment.model';
import { ContactInfoSkeletonComponent } from './contact-info-skeleton.component';
import { ContactPropertiesComponent } from './contact-properties.component';
import {
  type ContactName,
  type ContactView,
  findNumberError,
  toContactView,
} from './contact-view.model';
import { NameInputComponent } from './name-input.component';
import { UserPropertiesComponent } from './user-properties.component';

type Notes = { text: string | null; loading: boolean };

/**
 * Shows the open client or colleague, and lets the user edit a client. If a colleague changes the
 * client at the same time, the card keeps the text that the user is typing.
 */
@Component({
  selector: 'app-contact-info',
  imports: [
    ClickGuardDirective,
    ContactCommentComponent,
    ContactInfoSkeletonComponent,
    ContactPropertiesComponent,
    IconExternalLinkComponent,
    IconLabelDirective,
    IconMailComponent,
    IconPhoneComponent,
    IconTrashComponent,
    InlineLoaderMediumComponent,
    MatTooltip,
    NameInputComponent,
    ScrollableContainerComponent,
    TertiaryButtonComponent,
    TooltipDirective,
    UserIconComponent,
    UserPropertiesComponent,
    UserRoleComponent,
    WidgetComponent,
  ],
  templateUrl: './contact-info.component.html',
  styleUrl: './contact-info.component.scss',
})
export class ContactInfoComponent {
  readonly blurred = input(false, { transform: booleanAttribute });
  readonly disableSwitch = input(false, { transform: booleanAttribute });
  readonly switchClick = output();

  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly contactsController = inject(ContactsController);
  private readonly modalService = inject(ModalService);
  private readonly toast = inject(ToastNotificationsService);
  private readonly clientAnalytics = inject(ClientAnalyticsService);
  protected readonly cardCalls = inject(CardCallsService);
  private readonly contactAccess = inject(ContactAccessService);

  private readonly unsavedTexts = inject(UnsavedTexts);
  private readonly injector = inject(Injector);

  private readonly properties = viewChild(ContactPropertiesComponent);
  private readonly addButton = viewChild<ElementRef<HTMLButtonElement>>('addButton');

  /** Delayed by one frame when the page opens, so that the list of clients appears first. */
  protected readonly active = toSignal(
    this.interactionsQuery.selectActive().pipe(delayFirstDefined(frameDurationMs)),
  );
  private readonly user = this.usersQuery.selectSignal((users) => {
    const guid = this.active()?.userGuid;
    return guid ? users.getExistingUser(guid) : undefined;
  });
  /** Undefined for a new message and for a deleted colleague. */
  private readonly interaction = computed(() => {
    const interaction = this.active();
    if (!interaction || isNewMessageId(interaction.id)) return undefined;
    if (!isColleagueInteraction(interaction)) return interaction;
    const user = this.user();
    return user && mergeUserIntoInteraction(interaction, user);
  });
  private readonly id = computed(() => this.interaction()?.id ?? '');

  protected readonly newContact = computed(() => isNewContactId(this.id()));
  /**
   * The name and number that the user has entered for a new client. They are saved together when
   * the user adds the client.
   */
  private readonly newClientFields = linkedSignal({
    source: this.id,
    computation: () => this.unsavedTexts.newClient,
  });
  private readonly contact = computed(
    (): ContactView | null => {
      const interaction = this.interaction();
      if (!interaction) return null;
      const view = toContactView(interaction);
      if (!this.newContact()) return view;
      const { phone, ...name } = this.newClientFields();
      const channel = { channelId: NEW_CHANNEL_ID, phone, active: true };
      return { ...view, ...name, channels: phone ? [channel] : [] };
    },
    // The interaction changes with each event and keystroke, but the card is only updated if a
    // field that it shows has changed.
    { equal: deepEqual },
  );
  /**
   * The open contact as an array, or an empty array. The template loops over this array with
   * `@for`, so that each contact gets new editors.
   */
  protected readonly contacts = computed(() => {
    const contact = this.contact();
    return contact ? [contact] : [];
  });

  private readonly isInteractionLoading = toSignal(
    this.interactionsQuery.selectInteractionLoading(),
  );
  private readonly areUsersLoading = toSignal(this.usersQuery.selectLoading());
  protected readonly isLoading = computed(() => {
    const isColleague = !!this.active()?.userGuid;
    return (
      this.isInteractionLoading() || (isColleague && !this.contact() && this.areUsersLoading())
    );
  });

  private readonly hasFullAccess = computed(() => this.contactAccess.hasFullAccess());
  protected readonly isColleague = computed(() => !!this.interaction()?.userGuid);
  protected readonly isAutomatic = computed(() => !!this.interaction()?.isAutomatic);
  protected readonly isExternal = computed(() => !!this.interaction()?.hasExternalContacts);
  protected readonly isReadonly = computed(
    () =>
      !this.hasFullAccess() ||
      this.isColleague() ||
      this.isExternal() ||
      isSyntheticInteraction(this.id()),
  );
  /** The name that the user typed but didn't save when this client was last open. */
  protected readonly unsavedName = linkedSignal({
    source: this.id,
    computation: (id) => this.unsavedTexts.getName(id, untracked(this.name)),
  });
  protected readonly isNameEdit = linkedSignal({
    source: this.id,
    computation: (id) =>
      isNewContactId(id) ? !this.hasEnteredName() : untracked(this.unsavedName) !== null,
  });
  protected readonly mayDelete = computed(
    () =>
      !this.isNameEdit() &&
      !this.newContactInProgress() &&
      !this.isAutomatic() &&
      (!this.isReadonly() || (this.isExternal() && this.hasFullAccess())),
  );

  protected readonly fullName = computed(() =>
    this.newContact() ? '' : (this.contact()?.displayName.trim() ?? ''),
  );
  protected readonly name = computed((): ContactName => {
    const { displayName = '', firstName = '', lastName = '' } = this.contact() ?? {};
    return this.isExternal() ? { firstName: displayName, lastName: '' } : { firstName, lastName };
  });
  private readonly firstNumber = computed(
    () => this.contact()?.channels.find(isPhoneChannel)?.phone ?? '',
  );
  protected readonly callNumber = computed(() => {
    if (this.newContact()) return '';
    return this.isColleague() ? (this.contact()?.extension ?? '') : this.firstNumber();
  });
  protected readonly escapeHtml = escapeHtml;
  protected readonly callTooltip = computed(() => `Call ${formatPhone(this.callNumber())}`);
  protected readonly isAddDisabled = computed(() => {
    const { firstName, lastName, phone } = this.newClientFields();
    const isBeingEdited = this.isNameEdit() || !!this.properties()?.isNewNumberEdited();
    const isComplete = !!(firstName || lastName) && !findNumberError(phone, []);
    return isBeingEdited || !isComplete || !this.hasFullAccess();
  });

  protected readonly isNameProcessing = this.selectMark('processingByContacts', 'name');
  /** Whether the open client is a new client who is being saved. */
  protected readonly newContactInProgress = this.selectMark('processingByContacts', 'newClient');
  protected readonly hasNameError = this.selectMark('errorsByContact', 'name');
  protected readonly isEmailProcessing = this.selectMark('processingByContacts', 'email');
  protected readonly hasEmailError = this.selectMark('errorsByContact', 'email');
  private readonly isCommentProcessing = this.selectMark('processingByContacts', 'comment');
  protected readonly hasCommentError = this.selectMark('errorsByContact', 'comment');

  protected readonly campaignNotesEnabled = toSignal(
    inject(ConfigStateQuery)
      .selectInstanceSettings()
      .pipe(map((settings) => !!settings.campaignNotesEnabled)),
    { initialValue: false },
  );
  /** The client's numbers, for loading the campaign notes. Empty if the card shows no notes. */
  private readonly noteNumbers = computed(
    () => {
      const interaction = this.interaction();
      const hasNotes = interaction && this.campaignNotesEnabled() && !this.isColleague();
      return hasNotes ? getInteractionPhones(interaction).sort() : [];
    },
    { equal: isSameList },
  );
  private readonly notes = toSignal(
    toObservable(this.noteNumbers).pipe(switchMap((numbers) => this.selectNotes(numbers))),
    { initialValue: { text: null, loading: true } },
  );
  protected readonly commentTabs = computed((): ContactCommentSource[] => [
    { id: 'campaign-note', ...this.notes() },
    {
      id: 'comment',
      text: this.contact()?.comment ?? '',
      loading: this.isCommentProcessing(),
      locked: this.isAutomatic() || this.isReadonly(),
    },
  ]);
  protected readonly toMailLink = toMailLink;

  constructor() {
    // Clears the error marks when the user opens another client. Otherwise an editor would reopen
    // on the next visit, and a message that the user types would end up in it.
    effect((onCleanup) => {
      const id = this.id();
      onCleanup(() => {
        for (const field of ['name', 'email', 'comment'] as const) this.forgetError(field, id);
      });
    });
  }

  /**
   * The first click on the name opens the name fields and focuses one of them. The second click of
   * a double click must not take the focus away again.
   */
  protected keepFocusOnDoubleClick(event: MouseEvent): void {
    if (event.detail > 1 && !(event.target instanceof HTMLInputElement)) event.preventDefault();
  }

  protected call(event: Event): void {
    blur(event);
    void this.cardCalls.call(this.callNumber());
    this.clientAnalytics.sendEvent('Call_Contact_Button');
  }

  protected email(event: Event): void {
    blur(event);
    this.clientAnalytics.sendEvent('Email_Contact');
  }

  protected async onDeleteContact(id: string): Promise<void> {
    this.clientAnalytics.sendEvent('Delete_Contact');
    const isConfirmed = await this.modalService.ask({
      title: 'Delete this client?',
      description: 'Are you sure you want to delete this client?',
      confirmText: 'Delete',
      cancelText: 'Cancel',
    });
    this.clientAnalytics.sendEvent(isConfirmed ? 'Apply_Delete' : 'Cancel_Delete');
    if (isConfirmed) await this.contactsController.deleteContact(id);
  }

  /**
   * When a call opens another client, the previous client's editors remain until the next render.
   * What the user does there in the meantime must not change the other client.
   */
  protected isStillOpen({ id }: ContactView): boolean {
    return id === this.id();
  }

  protected onSaveName(name: ContactName): void {
    if (!this.newContact()) {
      void this.saveName(this.id(), name);
      return;
    }
    this.updateNewClientFields(name);
    const isNumberMissing = !this.newClientFields().phone;
    if (isNumberMissing) this.properties()?.focusNewNumber();
  }

  private async saveName(id: string, name: ContactName): Promise<void> {
    // If only the first or the last name has changed, sends only this part, because a colleague may
    // be changing the other part.
    const previousName = this.name();
    const { firstName, lastName } = pickChangedParts(name, previousName);
    this.unsavedTexts.forgetName(id);
    const isSaved = await this.contactsController.updateName(id, firstName, lastName);
    if (!isSaved) this.unsavedTexts.rememberRefusedName(id, name, previousName);
  }

  protected onNumberAdded(phone: string): void {
    this.updateNewClientFields({ phone });
  }

  /** Remembers the typed name, so that it isn't lost when another client is opened. */
  protected rememberTypedName(typed: ContactName): void {
    if (this.newContact()) this.rememberTypedFields(typed);
    else this.unsavedTexts.rememberName(this.id(), typed, this.name());
  }

  /**
   * Remembers the typed fields of a new client, so that opening another client doesn't lose them.
   */
  protected rememberTypedFields(typed: Partial<NewClient>): void {
    if (!this.newContact()) return;
    this.unsavedTexts.newClient = { ...this.unsavedTexts.newClient, ...typed };
  }

  private updateNewClientFields(newFields: Partial<NewClient>): void {
    this.rememberTypedFields(newFields);
    this.newClientFields.update((previousFields) => ({ ...previousFields, ...newFields }));
    // Waits until the page has rendered, because the button is disabled until then.
    const focusAddButton = () => setTimeout(() => this.addButton()?.nativeElement.focus());
    afterNextRender(focusAddButton, { injector: this.injector });
  }

  protected async addNewContact(): Promise<void> {
    if (!this.newContactInProgress())
      await this.properties()?.createContact(this.newClientFields());
  }

  protected async saveComment(typedText: string): Promise<void> {
    this.clientAnalytics.sendEvent('Save_Comment');
    const id = this.id();
    const newText = typedText.trim();
    const savedText = this.contact()?.comment ?? '';
    const mergedText = this.unsavedTexts.mergeWithSavedText(id, newText, savedText);
    const isMergedTextTooLong = mergedText === null;
    if (isMergedTextTooLong) {
      this.contactsController.markError(id, 'comment');
      return;
    }
    const isSaved = await this.contactsController.updateComment(id, mergedText);
    if (isSaved) this.unsavedTexts.forgetSavedText(id, newText);
  }

  protected deleteComment(): void {
    void this.contactsController.deleteComment(this.id());
  }

  protected forgetError(field: ContactField, id = this.id()): void {
    if (this.interactionsQuery.getValue().errorsByContact[id]?.[field]) {
      this.contactsController.forgetError(id, field);
    }
  }

  private hasEnteredName(): boolean {
    const { firstName, lastName } = this.unsavedTexts.newClient;
    return !!(firstName || lastName);
  }

  private selectMark(kind: 'processingByContacts' | 'errorsByContact', field: ContactField) {
    const marks = toSignal(this.interactionsQuery.select(kind), { initialValue: {} });
    return computed(() => hasContactMark(marks(), this.id(), field));
  }

  private selectNotes(numbers: readonly string[]) {
    if (numbers.length === 0) return of<Notes>({ text: null, loading: false });
    return this.campaignsQuery.selectNotes(numbers).pipe(
      tap((notes) => {
        if (notes instanceof Error) this.toast.openDefaultError();
      }),
      map((notes): Notes => ({ text: notes instanceof Error ? null : notes, loading: false })),
      // The stream fails if campaign notes are switched off while the card is open. The card then
      // hides the notes, so there is no error to show.
      catchError(() => of<Notes>({ text: null, loading: false })),
      startWith<Notes>({ text: null, loading: true }),
    );
  }
}

/** Removes the focus from a clicked button, so that the next key press doesn't click it again. */
function blur({ currentTarget }: Event): void {
  if (currentTarget instanceof HTMLElement) currentTarget.blur();
}
