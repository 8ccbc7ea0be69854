import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isSamePhone } from '@core/utils/phone-utils.model';
import { ContactsController } from '@data/interactions/contacts.controller';
import { isPhoneChannel } from '@data/interactions/interaction-rules.model';
import type { InteractionChannel } from '@data/interactions/interaction.model';
import { isTemporaryChannelId } from '@data/interactions/placeholder-interaction.model';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { ClientAnalyticsService } from './client-analytics.service';
import { ContactNumberComponent } from './contact-number.component';
import { type ContactName, type ContactView, findNumberError } from './contact-view.model';
import { EmailInputComponent } from './email-input.component';
import { type NumberError, toNumberError } from './number-error.model';

/** If the client has more phone numbers than this, the list scrolls. */
const MAX_VISIBLE_NUMBERS_AMOUNT = 5;
/** The key for the state of the new number. The other keys are channel ids. */
const newNumberKey = '';
const newNumberChannel: InteractionChannel = { channelId: newNumberKey, phone: '' };
/** The key for the e-mail address in `UnsavedTexts`, where phone numbers have the keys above. */
const emailKey = 'email';

/**
 * Returns whether the number is complete. The editor of an incomplete number opens automatically.
 */
const isComplete = (phone: string): boolean => !findNumberError(phone, []);

/** What a row shows in addition to the saved number. */
type NumberState = { isEdited?: boolean; error?: NumberError };

/**
 * A client's phone numbers and e-mail address. Realtime events don't close an open editor. Create a
 * new instance for each client, so that the previous client's editors and errors disappear.
 */
@Component({
  selector: 'app-contact-properties',
  imports: [
    ContactNumberComponent,
    EmailInputComponent,
    IconLabelDirective,
    IconPlusComponent,
    TertiaryButtonComponent,
  ],
  templateUrl: './contact-properties.component.html',
  styleUrl: './properties.scss',
})
export class ContactPropertiesComponent {
  readonly contact = input.required<ContactView>();
  /**
   * Whether the client hasn't been added yet. If so, the phone number is saved together with the
   * client.
   */
  readonly newContact = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly isAutoContact = input(false, { transform: booleanAttribute });
  readonly emailIsProcessing = input(false, { transform: booleanAttribute });
  readonly emailHasErrors = input(false, { transform: booleanAttribute });

  /** Emits the phone number that the user has entered for a client who hasn't been added yet. */
  readonly numberAdded = output<string>();
  readonly numberTyped = output<string>();

  private readonly contactsController = inject(ContactsController);
  private readonly unsavedTexts = inject(UnsavedTexts);
  private readonly clientAnalytics = inject(ClientAnalyticsService);
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly toast = inject(ToastNotificationsService);
  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  private readonly newRow = viewChild<ContactNumberComponent>('newRow');

  private readonly phoneChannels = computed(() => this.contact().channels.filter(isPhoneChannel));
  protected readonly savedChannels = computed(() =>
    this.newContact() ? [] : this.phoneChannels(),
  );
  private readonly hasNoNumbers = computed(() => this.savedChannels().length === 0);
  protected readonly areNumbersLocked = computed(
    () => this.readonly() || this.isAutoContact() || !!this.contact().hasExternalContacts,
  );

  /** Starts with the editors of all numbers that the user typed but didn't save. */
  private readonly rows = linkedSignal(() => untracked(() => this.findUnsavedRows()));
  private readonly isNewRowOpened = linkedSignal(
    () => this.hasNoNumbers() || untracked(() => this.getUnsavedNumber()) !== null,
  );
  /**
   * The new number that is being saved for an existing client. Null if no new number is being
   * saved.
   */
  protected readonly addedNumber = signal<string | null>(null);
  protected readonly newNumber = computed(() =>
    this.newContact() ? (this.phoneChannels()[0]?.phone ?? '') : '',
  );
  protected readonly isNewRowShown = computed(() => {
    const addedNumber = this.addedNumber();
    const isAlreadySaved = addedNumber !== null && this.isSavedNumber(addedNumber);
    return this.isNewRowOpened() && !isAlreadySaved;
  });
  readonly isNewNumberEdited = computed(
    () =>
      this.rows()[newNumberKey]?.isEdited ??
      (this.hasNoNumbers() && !isComplete(this.newNumber()) && !this.areNumbersLocked()),
  );
  protected readonly isOverflowing = computed(
    () => this.savedChannels().length + Number(this.isNewRowShown()) > MAX_VISIBLE_NUMBERS_AMOUNT,
  );

  /** Empty while a new address is being saved, because the service may still refuse it. */
  protected readonly savedEmail = computed(() => {
    const { email, emailChannelId = '' } = this.contact();
    return isTemporaryChannelId(emailChannelId) ? '' : email;
  });
  /** The address that the user typed but didn't save when this client was last open. */
  protected readonly unsavedEmail = computed(() => {
    if (this.readonly() || this.isAutoContact()) return null;
    return this.unsavedTexts.getChannel(this.contact().id, emailKey, this.savedEmail());
  });
  protected readonly isEmailShown = computed(
    () =>
      this.isAutoContact() || (!this.newContact() && (!this.readonly() || !!this.contact().email)),
  );
  protected readonly emailTooltip = computed(() => {
    if (!this.isAutoContact()) return null;
    return this.readonly()
      ? 'Add a name and save the contact to enable comments and editing'
      : 'Add name and save client if you want to edit their contact information';
  });

  /** Opens the row for a new number and focuses its field. */
  focusNewNumber(): void {
    this.clearNewNumberError();
    this.isNewRowOpened.set(true);
    const focusNewRow = () => {
      const list = this.list().nativeElement;
      list.scrollTo({ top: list.scrollHeight });
      this.newRow()?.focus();
    };
    afterNextRender(focusNewRow, { injector: this.injector });
  }

  /** Saves the new client. If saving fails, shows the error below the phone number. */
  async createContact({ firstName, lastName }: ContactName): Promise<void> {
    this.clearNewNumberError();
    const failureText = 'Create contact error';
    try {
      const phone = this.newNumber();
      const contact = await this.contactsController.createContact(firstName, lastName, phone);
      if (!contact) this.changeRow(newNumberKey, { error: { kind: 'failed', text: failureText } });
    } catch (error) {
      this.showNumberError(newNumberKey, toNumberError(error, failureText));
    }
  }

  protected async onAddNumberConfirm(phone: string): Promise<void> {
    if (this.newContact()) {
      this.numberAdded.emit(phone);
      return;
    }
    const { id } = this.contact();
    this.addedNumber.set(phone);
    // Remembers the number again only if it can't be saved. Otherwise, a second visit to the client
    // during the request would offer to add the number once more.
    this.unsavedTexts.forgetChannel(id, newNumberKey);
    const showError = (error: NumberError) => {
      this.unsavedTexts.rememberChannel(id, newNumberKey, phone, '');
      this.showNumberError(newNumberKey, error);
    };
    const failureText = 'Adding number error';
    try {
      const savedNumber = await this.contactsController.addPhoneNumber(id, { phone });
      if (savedNumber) this.isNewRowOpened.set(false);
      else showError({ kind: 'failed', text: failureText });
    } catch (error) {
      showError(toNumberError(error, failureText));
    }
    this.addedNumber.set(null);
  }

  protected cancelNewNumber(): void {
    this.clearNewNumberError();
    if (!this.newContact()) this.isNewRowOpened.set(this.hasNoNumbers());
  }

  private clearNewNumberError(): void {
    this.changeRow(newNumberKey, { error: undefined });
  }

  protected async onSaveNumber(
    { channelId = '', phone: previousPhone = '' }: InteractionChannel,
    newPhone: string,
  ): Promise<void> {
    const { id } = this.contact();
    const channel = { channelId, phone: newPhone };
    this.unsavedTexts.forgetChannel(id, channelId);
    const showError = (error: NumberError) => {
      this.unsavedTexts.rememberChannel(id, channelId, newPhone, previousPhone);
      this.showNumberError(channelId, error);
    };
    const notSavedText = 'Error changing phone number';
    const unexpectedErrorText = 'Changing number error';
    try {
      const savedNumber = await this.contactsController.updatePhoneNumber(
        id,
        channel,
        previousPhone,
      );
      if (!savedNumber) showError({ kind: 'failed', text: notSavedText });
    } catch (error) {
      showError(toNumberError(error, unexpectedErrorText));
    }
  }

  protected onDeleteNumber({ channelId = '' }: InteractionChannel): void {
    void this.contactsController.deletePhoneNumber(this.contact().id, channelId);
  }

  protected validateNumber(phone: string, channelId?: string): void {
    const previousErrorText = this.getRow(channelId).error?.text;
    const error = this.findError(phone, channelId);
    this.changeRow(channelId, { error });
    // Renders immediately. Otherwise the field would still have the old error, and ignore Enter if
    // the user presses it right after the last digit.
    const hasErrorChanged = error?.text !== previousErrorText;
    if (hasErrorChanged) this.changeDetectorRef.detectChanges();
  }

  private findError(phone: string, channelId?: string): NumberError | undefined {
    const text = findNumberError(phone, this.savedChannels(), channelId);
    return text === null ? undefined : { kind: 'invalid', text };
  }

  /** Remembers the typed number, so that it isn't lost when another client is opened. */
  protected rememberNumber(
    typedPhone: string,
    { channelId = '', phone: savedPhone = '' } = newNumberChannel,
  ): void {
    if (this.newContact()) this.numberTyped.emit(typedPhone);
    else this.unsavedTexts.rememberChannel(this.contact().id, channelId, typedPhone, savedPhone);
  }

  /** Returns the number that the user typed but didn't save when this client was last open. */
  protected getUnsavedNumber({ channelId = '', phone = '' } = newNumberChannel): string | null {
    if (this.areNumbersLocked()) return null;
    const unsavedPhone = this.unsavedTexts.getChannel(this.contact().id, channelId, phone);
    // After a lost answer, the number may have been saved all the same.
    return unsavedPhone === null || this.isSavedNumber(unsavedPhone) ? null : unsavedPhone;
  }

  private isSavedNumber(number: string): boolean {
    return this.savedChannels().some(({ phone }) => isSamePhone(phone, number, { omitPlus: true }));
  }

  private findUnsavedRows(): Record<string, NumberState> {
    const rows: Record<string, NumberState> = {};
    for (const channel of [newNumberChannel, ...this.savedChannels()]) {
      const { channelId = '' } = channel;
      const phone = this.getUnsavedNumber(channel);
      if (phone === null) continue;
      rows[channelId] = { isEdited: true, error: this.findError(phone, channelId) };
    }
    return rows;
  }

  protected changeRow(channelId = newNumberKey, change: Partial<NumberState>): void {
    this.rows.update((rows) => ({ ...rows, [channelId]: { ...rows[channelId], ...change } }));
  }

  protected getRow(channelId = newNumberKey): NumberState {
    return this.rows()[channelId] ?? {};
  }

  private showNumberError(channelId: string, error: NumberError): void {
    // If the user has opened another client, the row is gone, so a toast shows the error. For a
    // failed request, the controller has already shown a toast.
    const isRowGone = this.destroyRef.destroyed;
    if (isRowGone && error.kind === 'taken') {
      const ownerName = error.owner?.displayName || 'another client';
      this.toast.openError(`The number wasn't saved because it already belongs to ${ownerName}.`);
      return;
    }
    this.changeRow(channelId, { isEdited: true, error });
  }

  /** Remembers the typed address, so that it isn't lost when another client is opened. */
  protected rememberEmail(typedEmail: string): void {
    const { id } = this.contact();
    this.unsavedTexts.rememberChannel(id, emailKey, typedEmail, this.savedEmail());
  }

  protected async onSaveEmail(text: string): Promise<void> {
    const { id, emailChannelId: channelId = '' } = this.contact();
    this.clientAnalytics.sendEvent('Save_Email');
    const isSaved = await this.contactsController.saveEmail(id, { email: text.trim(), channelId });
    if (isSaved) this.unsavedTexts.forgetChannel(id, emailKey);
  }

  protected forgetEmailError(): void {
    this.contactsController.forgetError(this.contact().id, 'email');
  }

  protected onDeleteEmail(): void {
    const { id, emailChannelId = '' } = this.contact();
    void this.contactsController.deleteEmail(id, emailChannelId);
  }
}
