import { Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { AccessControlService } from '@core/access-control/access-control.service';
import { PhoneNumberInputDirective } from '@core/forms/phone-number-input.directive';
import { WINDOW } from '@core/platform/window';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { UsersQuery } from '@data/users/users.query';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { AutoFocusDirective } from '@ui-kit/directives/auto-focus.directive';
import { IconKeyboardComponent, IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { map, startWith, switchMap } from 'rxjs';
import { hasPartyNumber, isEchoNumber } from '../../calls/call-rules.model';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { logFailure } from '../../state/webphone-error.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { CallButtonComponent } from '../buttons/call-button.component';
import {
  IconAddToCallComponent,
  IconBackspaceComponent,
  IconTransferComponent,
} from '../icons/webphone-icons.component';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { LongPressDirective } from './long-press.directive';
import { readSupervisionTarget } from './supervision-target.model';

/** The keys with their letters, in rows of three. */
const DIALPAD_KEYS = new Map([
  ['1', ''],
  ['2', 'ABC'],
  ['3', 'DEF'],
  ['4', 'GHI'],
  ['5', 'JKL'],
  ['6', 'MNO'],
  ['7', 'PQRS'],
  ['8', 'TUV'],
  ['9', 'WXYZ'],
  ['*', ''],
  ['0', '+'],
  ['#', ''],
]);

/** Dial pad for starting calls, transfers and consultations, and for sending tones in a call. */
@Component({
  selector: 'app-webphone-dialpad-screen',
  imports: [
    AutoFocusDirective,
    CallButtonComponent,
    IconAddToCallComponent,
    IconBackspaceComponent,
    IconKeyboardComponent,
    IconLabelDirective,
    IconPhoneComponent,
    IconTransferComponent,
    LongPressDirective,
    PhoneNumberInputDirective,
    ReactiveFormsModule,
    RoundButtonComponent,
  ],
  templateUrl: './webphone-dialpad-screen.component.html',
  styleUrl: './webphone-dialpad-screen.component.scss',
})
export class WebphoneDialpadScreenComponent {
  private readonly window = inject(WINDOW);
  private readonly accessControl = inject(AccessControlService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly webphoneItemStateQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemStateService = inject(WebphoneItemStateService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly mayCallUsers = inject(UserAccessControlService).mayViewUsers();

  protected readonly numbers = [...DIALPAD_KEYS].map(([key, letters]) => ({ key, letters }));
  protected readonly phoneNumber = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required],
  });
  private readonly typedNumber = toSignal(this.phoneNumber.valueChanges, { initialValue: '' });
  /** What the number is for: a new call (null), tones ("dialpad"), a transfer or a consultation. */
  protected readonly purpose = computed(() => this.webphoneItemStateQuery.item().callState);
  protected readonly isForTones = computed(() => this.purpose() === 'dialpad');
  protected readonly dtmfDigits = computed(() => this.webphoneItemStateQuery.item().dtmfDigits);
  protected readonly isActiveCall = this.webphoneItemStateQuery.isActiveCall;
  private readonly hasLine = inject(WebphoneSignalStore).connected;
  private readonly dialling = new SingleRun();

  private readonly isPhoneNumberCorrect = toSignal(
    this.phoneNumber.statusChanges.pipe(
      startWith(null),
      map(() => this.phoneNumber.valid),
    ),
    { initialValue: false },
  );
  private readonly colleague = toSignal(
    this.phoneNumber.valueChanges.pipe(
      switchMap((text) => this.usersQuery.selectByExtension(text)),
    ),
  );
  protected readonly mayCall = computed(
    () =>
      this.isPhoneNumberCorrect() &&
      this.isActiveCall() &&
      this.hasLine() &&
      !this.dialling.isRunning() &&
      (this.mayCallUsers || !this.colleague()),
  );
  protected readonly maySendTo = computed(() => {
    const call = this.webphoneItemStateQuery.call();
    if (!call || (call.isTransferring && this.purpose() === 'transfer')) return false;
    return this.mayCall() && !hasPartyNumber(call, this.typedNumber());
  });
  /** Whether the keys work. Sending tones requires a connection, but typing a number doesn't. */
  protected readonly mayPress = computed(
    () => this.isActiveCall() && (!this.isForTones() || this.hasLine()),
  );
  /** Whether the user is choosing somebody for a transfer or a consultation. */
  protected readonly isChoosingPerson = computed(
    () => this.purpose() === 'transfer' || this.purpose() === 'consultative',
  );
  protected readonly mayHide = computed(
    () =>
      this.isChoosingPerson() || (!this.purpose() && !this.webphoneItemStateQuery.item().callid),
  );

  constructor() {
    this.phoneNumber.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((text) => this.webphoneItemStateService.updatePhoneNumber(text));
    this.webphoneItemStateQuery
      .select('phoneNumber')
      .pipe(takeUntilDestroyed())
      .subscribe((text) => this.showStoredNumber(text));
    inject(DestroyRef).onDestroy(() => this.webphoneItemStateService.updatePhoneNumber(''));
  }

  protected addValue(text: string): void {
    if (!this.isForTones()) {
      this.phoneNumber.setValue(this.phoneNumber.value + text);
      return;
    }
    const { callid } = this.webphoneItemStateQuery;
    if (!callid) return;
    this.webphoneItemStateService.updateDtmfDigits(this.dtmfDigits() + text);
    this.webphoneCallMethodsController.dial({ callid, digits: text });
  }

  protected backspaceNumber(): void {
    this.phoneNumber.setValue(this.phoneNumber.value.slice(0, -1));
  }

  protected hideDialpad(): void {
    this.webphoneItemStateService.updateDialpadState('small');
  }

  /** Starts the call, transfer or consultation, depending on which button is visible. */
  protected submit(): void {
    const { callid, callState: purpose } = this.webphoneItemStateQuery;
    const to = normalizePhone(this.phoneNumber.value);
    const isNewCall = !purpose;
    if (isNewCall) {
      if (this.mayCall()) void logFailure(this.call(to));
      return;
    }
    if (!callid || !this.maySendTo()) return;
    if (purpose === 'transfer') {
      void logFailure(this.webphoneCallMethodsController.transfer({ callid, to }));
    } else if (purpose === 'consultative') {
      void logFailure(this.webphoneCallMethodsController.consultative({ callid, to }));
    }
  }

  private async call(number: string): Promise<void> {
    const isSupervisionNumber = isEchoNumber(number);
    const targetFromConsole = isSupervisionNumber ? readSupervisionTarget(this.window) : null;
    if (targetFromConsole && this.accessControl.isAllowed('view', 'contactcenter:supervisor')) {
      await this.webphoneCallMethodsController.superviseCall(targetFromConsole);
      return;
    }
    await this.dialling.run(() => this.webphoneCallMethodsController.call({ number }));
  }

  /**
   * Updates the number field when the number in the card's store changes, for example because a
   * page has opened the dial pad with a number.
   */
  private showStoredNumber(text: string): void {
    if (normalizePhone(text) !== normalizePhone(this.phoneNumber.value)) {
      this.phoneNumber.setValue(text);
    }
  }
}
