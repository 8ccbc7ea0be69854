import {
  afterNextRender,
  ChangeDetectorRef,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenuModule } from '@angular/material/menu';
import { Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { ALLOWED_UPLOAD_FILES_COUNT, MAX_SMS_PARTS } from '@core/limits/message-limits.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import {
  ATTACHMENT_EXTENSIONS,
  extensionsText,
  fileExtension,
  TOLL_FREE_ATTACHMENT_EXTENSIONS,
} from '@core/utils/file-utils.model';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { FileUploadService } from '@data/interactions/file-upload.service';
import {
  getInteractionDisplayName,
  isPhoneChannel,
} from '@data/interactions/interaction-rules.model';
import type { Interaction, InteractionChannel } from '@data/interactions/interaction.model';
import {
  INTERACTION_ID_QUERY_KEY,
  INTERACTION_TAB_QUERY_KEY,
} from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import {
  isNewContactId,
  isNewMessageId,
  NEW_CHANNEL_ID,
} from '@data/interactions/placeholder-interaction.model';
import { MessageLimit } from '@data/messages/message-limit';
import { MessageOutbox } from '@data/messages/message-outbox';
import type { CommunicationMessageInterface } from '@data/messages/message.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { IconLockComponent } from '@ui-kit/icons/icons.component';
import { InformationMenuComponent } from '@ui-kit/information-menu/information-menu.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { IconPaperclipComponent, IconSendComponent } from './editor-icons.component';
import { MessageEditorAttachmentsComponent } from './message-editor-attachments.component';
import { MessageEditorBusinessNumbersComponent } from './message-editor-business-numbers.component';
import { MessageEditorClientMenuComponent } from './message-editor-client-menu.component';
import { MessageEditorCounterComponent } from './message-editor-counter.component';
import { isReadyToSend } from './message-editor.model';
import { countMmsSymbols, countSmsParts } from './message-segments.model';
import { PhoneSearchInputComponent } from './phone-search-input.component';

/**
 * The editor for messages to a client or to a typed number. The unsent text is stored for each
 * client. Attached files are discarded, after a warning, when the user opens another client.
 */
@Component({
  selector: 'app-message-editor',
  imports: [
    ClickGuardDirective,
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    DropdownSelectComponent,
    IconLabelDirective,
    IconLockComponent,
    IconPaperclipComponent,
    IconSendComponent,
    InformationMenuComponent,
    InlineLoaderSComponent,
    MatMenuModule,
    MessageEditorAttachmentsComponent,
    MessageEditorBusinessNumbersComponent,
    MessageEditorClientMenuComponent,
    MessageEditorCounterComponent,
    PhonePipe,
    PhoneSearchInputComponent,
    TooltipDirective,
    UserIconComponent,
  ],
  templateUrl: './message-editor.component.html',
  styleUrl: './message-editor.component.scss',
})
export class MessageEditorComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly messageOutbox = inject(MessageOutbox);
  private readonly toast = inject(ToastNotificationsService);
  private readonly hubspotChatController = inject(HubspotChatController);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  private readonly changeDetectorRef = inject(ChangeDetectorRef);

  readonly interaction = input.required<Interaction>();
  readonly maxParts = input(MAX_SMS_PARTS);
  readonly send = output<CommunicationMessageInterface>();

  private readonly id = computed(() => this.interaction().id);
  /**
   * When this key changes, new elements replace the old ones. The key changes when the user opens
   * another client, but not when the open phone number becomes a contact, so that the user can
   * continue typing.
   */
  protected readonly clientKey = linkedSignal<string, symbol>({
    source: this.id,
    computation: (id, previous) => {
      const isSameClient =
        previous !== undefined && this.interactionsQuery.getCurrentId(previous.source) === id;
      // Not the id itself, because all new messages share one id.
      return isSameClient ? previous.value : Symbol(id);
    },
  });
  // Updated on each keystroke, because the draft in `interaction` is updated only when the page
  // renders.
  protected readonly text = linkedSignal(() => this.interaction().draft?.message ?? '');
  protected readonly phoneInput = linkedSignal(() => this.interaction().draft?.number ?? '');
  protected readonly isFirstSms = computed(() => isNewMessageId(this.id()));
  protected readonly isNewClient = computed(() => isNewContactId(this.id()));
  protected readonly displayName = computed(() => getInteractionDisplayName(this.interaction()));
  protected readonly files = computed(
    () => this.fileUploadService.getContactCache(this.id())?.files ?? [],
  );

  protected readonly clientChannels = computed(() =>
    (this.interaction().channels ?? []).filter(isPhoneChannel),
  );
  protected readonly clientNumber = computed<InteractionChannel | undefined>(() => {
    if (!this.isFirstSms()) {
      return this.clientChannels().find(({ active }) => active) ?? this.clientChannels()[0];
    }
    const phone = normalizePhone(this.phoneInput());
    return { channelId: NEW_CHANNEL_ID, active: true, phone };
  });
  protected readonly clientNumberPosition = computed(
    () => this.clientChannels().findIndex((channel) => channel === this.clientNumber()) + 1,
  );

  protected readonly businessNumber = toSignal(
    this.businessNumbersQuery.selectCommunicationBusinessNumber(),
  );
  protected readonly verifiedNumbers = toSignal(
    this.businessNumbersQuery.smsVerifiedBusinessNumbers$,
  );
  /** False if no business number can send messages. True while the numbers are loading. */
  protected readonly isMessagingEnabled = computed(() => this.verifiedNumbers()?.length !== 0);
  /** True if the business number can't send files. False while the number is loading. */
  protected readonly isMmsUnavailable = computed(() => {
    const number = this.businessNumber();
    return !!number && !number.isMmsEnabled;
  });
  private readonly acceptFileExtensions = computed(() =>
    this.businessNumber()?.isTollFree ? TOLL_FREE_ATTACHMENT_EXTENSIONS : ATTACHMENT_EXTENSIONS,
  );
  protected readonly acceptFileTypes = computed(() => extensionsText(this.acceptFileExtensions()));
  protected readonly canAttach = computed(
    () =>
      this.files().length < ALLOWED_UPLOAD_FILES_COUNT &&
      !!this.businessNumber()?.isMmsEnabled &&
      this.isMessagingEnabled() &&
      !this.isNewClient(),
  );

  protected readonly partsAndRemainingSymbols = computed(() =>
    this.files().length > 0
      ? countMmsSymbols(this.text())
      : countSmsParts(this.text(), this.maxParts()),
  );
  protected readonly restrictionDate = inject(MessageLimit).restrictionDate;
  protected readonly isSending = computed(() => this.messageOutbox.isSending(this.id()));
  protected readonly canSend = computed(
    () =>
      !this.isSending() &&
      !this.fileUploadService.isReadingFile(this.id()) &&
      !this.restrictionDate() &&
      !this.isNewClient() &&
      isReadyToSend({
        text: this.text(),
        symbolsLeft: this.partsAndRemainingSymbols().symbolsLeft,
        files: this.files(),
        phone: this.clientNumber()?.phone,
        isPhoneTyped: this.isFirstSms(),
        isMessagingEnabled: this.isMessagingEnabled(),
        businessNumber: this.businessNumber(),
      }),
  );
  protected readonly placeholder = computed(() => {
    if (this.isFirstSms()) return 'Write a message...';
    return this.isNewClient()
      ? "To write the message, enter the client's phone number"
      : `Write a message to ${this.displayName()}`;
  });

  protected readonly isMessageTextFocused = signal(false);
  private readonly messageText = viewChild<ElementRef<HTMLTextAreaElement>>('messageText');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const unloadController = inject(WindowUnloadController);
    const setUnloadWarning = (hasFiles: boolean) =>
      unloadController.updateBeforeUnloadValue('message-editor', hasFiles);
    effect(() => setUnloadWarning(this.files().length > 0));
    inject(DestroyRef).onDestroy(() => setUnloadWarning(false));

    effect(() => {
      if (this.businessNumber()) {
        const extensions = this.acceptFileExtensions();
        untracked(() =>
          this.showRefusedFiles(this.fileUploadService.removeUnacceptedFilesFromCache(extensions)),
        );
      }
    });
    effect(() => {
      if (this.restrictionDate()) this.sendAnalyticsEvent('Message_Rate_Exceeded');
    });

    // Removes the focus from the text field when another client is opened, for example by a call.
    // Otherwise a user who is typing would continue the sentence in a message to the wrong client.
    effect(() => {
      this.clientKey();
      const focused = document.activeElement;
      if (focused instanceof HTMLElement && host.contains(focused)) focused.blur();
    });
  }

  protected updateText(message: string): void {
    this.text.set(message);
    this.saveDraft();
  }

  /**
   * If the user holds Enter down after sending a message, the repeated key events would add empty
   * lines to the next message.
   */
  protected ignoreHeldEnter(event: KeyboardEvent): void {
    if (event.key === 'Enter' && event.repeat && !this.text()) event.preventDefault();
  }

  protected onPhoneChanged(number: string): void {
    this.phoneInput.set(number);
    this.saveDraft();
  }

  protected sendMessage(): void {
    this.sendAnalyticsEvent('Send_Message');
    this.focusText();
    const businessNumber = this.businessNumber();
    const clientNumber = this.clientNumber();
    if (!this.canSend() || !businessNumber || !clientNumber) return;
    const files = this.files();
    const message = this.text().trim();
    const type = files.length > 0 ? 'MMS' : 'SMS';
    this.send.emit({ type, businessNumber, clientNumber, message, files });
    this.clearTextBeforeNextKeystroke();
  }

  /**
   * Clears the field immediately, because the next keystroke may come before the next render.
   */
  private clearTextBeforeNextKeystroke(): void {
    this.text.set('');
    const textField = this.messageText()?.nativeElement;
    if (textField) textField.value = '';
    // If sending fails before the next render, Angular only writes the text back into the field if
    // it has rendered the empty field.
    this.changeDetectorRef.detectChanges();
  }

  /**
   * The first click on "Send" focuses the text field and disables the button. The second click of a
   * double click must not take the focus away again. Call this on `pointerdown`, because disabled
   * buttons don't receive `mousedown`.
   */
  protected keepFocusIfDisabled(event: PointerEvent): void {
    if (!this.canSend()) event.preventDefault();
  }

  protected async addFiles(chooser: HTMLInputElement): Promise<void> {
    this.focusText();
    const interactionId = this.id();
    const chosenFiles = [...(chooser.files ?? [])];
    chooser.value = ''; // Lets the user choose the same file again
    const extensions = this.acceptFileExtensions();
    const isAccepted = ({ name }: File) => extensions.includes(fileExtension(name));
    const refusedFiles = chosenFiles.filter((file) => !isAccepted(file));
    this.showRefusedFiles(refusedFiles.map(({ name }) => name));
    const unreadableNames: string[] = [];
    for (const file of chosenFiles.filter(isAccepted)) {
      try {
        // Reads the accepted extensions for each file, because they depend on the business number,
        // which the user may have changed during the previous upload.
        await this.fileUploadService.addContactCacheFileById(
          interactionId,
          file,
          this.acceptFileExtensions(),
        );
      } catch (error) {
        console.error('[MessageEditorComponent.addFiles]:', toLoggedError(error));
        unreadableNames.push(file.name);
      }
    }
    if (unreadableNames.length > 0) {
      this.toast.openError(`These files couldn't be read: ${unreadableNames.join(', ')}`);
    }
  }

  private showRefusedFiles(names: readonly string[]): void {
    if (names.length === 0) return;
    const text = "Files of this type can't be sent from the current business number";
    this.toast.openError(`${text}: ${names.join(', ')}`);
  }

  protected openFileInputDialog(chooser: HTMLInputElement): void {
    this.sendAnalyticsEvent('Add_Attachment');
    chooser.click();
  }

  protected selectClientNumber({ channelId }: InteractionChannel): void {
    if (channelId) this.interactionsService.updateActiveChannelId(this.id(), channelId);
    this.sendAnalyticsEvent('Change_CN');
  }

  protected selectBusinessNumber(number: BusinessNumber): void {
    this.businessNumbersService.setCommunicationNumber(number);
    this.focusText();
    this.sendAnalyticsEvent('Change_BN');
  }

  protected goToContact(client: Interaction): void {
    this.interactionsService.moveNewMessageToClient(client);
    void this.router.navigate([], {
      queryParams: {
        [INTERACTION_TAB_QUERY_KEY]: 'Clients',
        [INTERACTION_ID_QUERY_KEY]: client.id,
      },
      queryParamsHandling: 'merge',
    });
    afterNextRender(() => this.focusText(), { injector: this.injector });
  }

  protected openSupportChat(): void {
    this.hubspotChatController.command('open');
  }

  protected focusText(): void {
    this.messageText()?.nativeElement.focus();
  }

  private saveDraft(): void {
    const [message, number] = [this.text(), this.phoneInput()];
    // In a new message, the typed number is kept even without text. Other drafts may still contain
    // the number from the new message that they were moved from.
    const isDraftNeeded = !!message || (this.isFirstSms() && !!number);
    const draft = isDraftNeeded ? { message, number, date: new Date() } : null;
    this.interactionsService.updateDraft(this.id(), draft);
  }

  private sendAnalyticsEvent(event: Parameters<AnalyticsService['sendEvent']>[0]): void {
    this.analyticsService.sendEvent(event, this.analyticsScreen.value);
  }
}
