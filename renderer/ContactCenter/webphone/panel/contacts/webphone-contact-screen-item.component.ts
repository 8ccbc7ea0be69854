/*
 * Turns one list entry, either a user guid or a contact number, into the name, number and button
 * states of a row. The entry holds little more than an id, so the user or client is looked up in
 * the stores through signals and the row follows later changes there. Name and number are derived
 * from that lookup, and isActionDisabled combines the number with the line, the call, the person's
 * presence and the access right. The actions hand the number to the call controller and pass the
 * resulting promise to logFailure.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { formatPhone, normalizePhone } from '@core/utils/phone-utils.model';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { switchMapDefined } from '@core/utils/stream-operators.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleComponent } from '@data/people/user-role.component';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { WebphoneCampaignController } from '../../controllers/webphone-campaign.controller';
import { logFailure } from '../../state/webphone-error.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { IconAddToCallComponent, IconTransferComponent } from '../icons/webphone-icons.component';
import type { ContactScreenNumber } from '../item-state/contact-screen.model';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { isCampaignNumber, isNumberOf } from '../number/campaign-number.model';
import { WebphoneNumberComponent } from '../number/webphone-number.component';

/** A person in the contact list, with buttons to call them or add them to the current call. */
@Component({
  selector: 'app-webphone-contact-screen-item',
  imports: [
    ClickGuardDirective,
    CutTextDirective,
    IconAddToCallComponent,
    IconPhoneComponent,
    IconTransferComponent,
    NgTemplateOutlet,
    PhonePipe,
    RoundButtonComponent,
    TooltipDirective,
    UserIconComponent,
    UserRoleComponent,
    WebphoneNumberComponent,
  ],
  templateUrl: './webphone-contact-screen-item.component.html',
  styleUrl: './webphone-contact-screen-item.component.scss',
  host: { role: 'group', '[attr.aria-label]': 'name() || formatPhone(number())' },
})
export class WebphoneContactScreenItemComponent {
  readonly data = input.required<ContactScreenNumber>();
  /**
   * The position in the list. After it changes, the buttons briefly ignore clicks, because the user
   * may be aiming at another entry.
   */
  readonly place = input(0);

  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly webphoneCampaignController = inject(WebphoneCampaignController);
  private readonly activeStatusesQuery = inject(ActiveStatusesQuery);
  /**
   * Read once when the row is created, so isActionDisabled doesn't react if this right changes
   * later.
   */
  private readonly mayCallUsers = inject(UserAccessControlService).mayViewUsers();

  /**
   * Null means that the row is a contact; the name, the presence lookup and the access check all
   * branch on this.
   */
  protected readonly userGuid = computed(() => {
    const data = this.data();
    return data.type === 'user' ? data.guid : null;
  });
  protected readonly user = inject(UsersQuery).selectSignal((users) => {
    const guid = this.userGuid();
    return guid === null ? undefined : users.getExistingUser(guid);
  });
  /** Undefined for colleagues, so that their rows don't update whenever a client changes. */
  private readonly client = inject(InteractionsQuery).selectSignal((interactions) => {
    const data = this.data();
    // False for a user and undefined for a contact without a saved client, such as a conference
    // member. Both skip the lookup below.
    const id = data.type === 'contact' && data.interactionId;
    return id ? interactions.getEntity(id) : undefined;
  });
  /**
   * A saved client's current name wins over the name in the entry, which serves people known only
   * from the call. With neither, the result is empty and the host label falls back to the
   * formatted number.
   */
  private readonly clientName = computed(() => {
    const data = this.data();
    if (data.type !== 'contact') return '';
    const client = this.client();
    return client ? getInteractionDisplayName(client) : (data.name ?? '');
  });
  /**
   * A user without an extension, or one who isn't found, gives an empty string, and that alone
   * disables the actions.
   */
  protected readonly number = computed(() => {
    const data = this.data();
    return data.type === 'contact' ? data.number : (this.user()?.extension ?? '');
  });
  /** Empty if the name would only repeat the phone number. */
  protected readonly name = computed(() => {
    // getFullUserName is used only for user rows. The comparison below uses the formatted number,
    // because a client without a real name may be displayed as exactly that text.
    const name = this.userGuid() === null ? this.clientName() : getFullUserName(this.user());
    return name === formatPhone(this.number()) ? '' : name;
  });

  /**
   * Host bindings and templates can reach only members of the class, so the imported function is
   * exposed here.
   */
  protected readonly formatPhone = formatPhone;

  protected readonly call = this.webphoneItemQuery.call;
  protected readonly callState = computed(() => this.webphoneItemQuery.item().callState);
  /**
   * Normalised in the same way as the text that the search service matches against, so both work
   * with the same digits.
   */
  protected readonly searchText = computed(() =>
    normalizePhone(this.webphoneItemQuery.item().phoneNumber),
  );
  protected readonly isCampaignNumber = computed(() =>
    isCampaignNumber(this.call(), this.number()),
  );

  /**
   * Stays undefined until the first presence arrives, and for contacts, who have no guid.
   * Undefined isn't 'dnd', so an unknown presence doesn't disable the buttons.
   */
  private readonly systemPresence = toSignal(
    toObservable(this.userGuid).pipe(
      switchMapDefined((guid) => this.activeStatusesQuery.selectMainPresence(guid)),
    ),
  );
  private readonly hasLine = inject(WebphoneSignalStore).connected;
  protected readonly dialling = new SingleRun();
  /**
   * One true condition is enough to disable the actions. For example, if the call already has a
   * party with number 155, the row of the colleague with extension 155 is disabled even when that
   * colleague is available. The access right matters only for users, so contacts stay callable
   * without it.
   */
  protected readonly isActionDisabled = computed(
    () =>
      !this.hasLine() ||
      !this.number() ||
      !this.webphoneItemQuery.isActiveCall() ||
      this.systemPresence() === 'dnd' ||
      !!this.call()?.parties.some((party) => isNumberOf(this.number(), party)) ||
      (this.userGuid() !== null && !this.mayCallUsers),
  );

  /**
   * The number is read inside the callback, so it is the row's number at the moment the task
   * starts. Awaiting the run keeps this promise pending until the call attempt has settled.
   */
  protected async placeCall(): Promise<void> {
    await this.dialling.run(() =>
      logFailure(this.webphoneCallMethodsController.call({ number: this.number() })),
    );
  }

  /**
   * Not awaited: the click handler returns at once, and the outcome is left to logFailure. The
   * callid is passed in, while the target is always this row's number.
   */
  protected transfer(callid: string): void {
    void logFailure(this.webphoneCallMethodsController.transfer({ callid, to: this.number() }));
  }

  protected consultative(callid: string): void {
    void logFailure(this.webphoneCallMethodsController.consultative({ callid, to: this.number() }));
  }

  /**
   * Does nothing when the item has no call, because the change is stored per callid.
   */
  protected changeDoNotCallData(doNotCall: boolean): void {
    const callid = this.call()?.callid;
    if (callid) this.webphoneCampaignController.updateDoNotCallData(callid, doNotCall);
  }
}
