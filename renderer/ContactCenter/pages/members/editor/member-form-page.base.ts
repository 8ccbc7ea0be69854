import { HttpErrorResponse } from '@angular/common/http';
import { computed, DestroyRef, Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidationErrors,
} from '@angular/forms';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import {
  isNotFail,
  isObjectOperationStatus,
  isPartialUpdate,
  type OperationAnswer,
  type OperationError,
} from '@core/utils/operation-status.model';
import { AddressEditorService } from '@data/user-details/address/address-editor.service';
import { toEmergencyAddressSettings } from '@data/user-details/address/emergency-address.model';
import type { UserDetailsOperation } from '@data/user-details/user-details-api.service';
import type {
  EmergencyAddressSettings,
  NumbersAssignment,
  UserDetailsUpdate,
} from '@data/user-details/user-details.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { filter, firstValueFrom, startWith } from 'rxjs';
import { EditorStateController } from '../editor-state.controller';
import * as MemberProfileMapper from '../profile-form/member-profile-mapper.model';
import { isAddressError, isLoginOrExtensionOccupied, isPhoneError } from '../save-errors.model';

/** Members outside the US and Canada have no emergency address, all others must have one. */
const emergencyAddressValidator =
  (addressEditorService: AddressEditorService) =>
  ({ value }: AbstractControl<EmergencyAddressSettings | null>): ValidationErrors | null => {
    if (!value) return null;
    if (!value.non_us_country && !value.emergency_address) return { address_required: true };
    const isValid = addressEditorService.validateAddress(value, { register: false });
    return isValid ? null : { address: true };
  };

/** The pages that edit a member: one form of four sections, and one way to save it. */
@Directive()
export abstract class MemberFormPageBase {
  private readonly addressEditorService = inject(AddressEditorService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly editorStateController = inject(EditorStateController);
  protected readonly toastNotifications = inject(ToastNotificationsService);

  protected readonly form = new FormGroup({
    profile: new FormControl<MemberProfileMapper.ProfileFormValue | null>(null),
    address: new FormControl<EmergencyAddressSettings | null>(
      null,
      emergencyAddressValidator(this.addressEditorService),
    ),
    access_settings: new FormControl<NumbersAssignment | null>(null),
    role: new FormControl<string | null>(null),
  });
  private readonly changes = toSignal(this.form.events);

  /** While the form is being filled or saved. */
  protected readonly loading = signal(true);
  /** What the service has refused at the last save. */
  protected readonly domainErrors = signal<readonly OperationError[]>([]);
  protected readonly showAddressError = computed(() =>
    this.domainErrors().some(({ error_code: code }) => isAddressError(code)),
  );
  protected readonly isSaveDisabled = computed(() => {
    this.changes(); // controls are no signals
    return this.form.pristine || this.form.invalid || this.loading();
  });
  private readonly viewState = toSignal(this.editorStateController.viewState$);
  /** The section on show. The profile has the placeholders, and nothing is typed meanwhile. */
  protected readonly section = computed(() => (this.loading() ? 'profile' : this.viewState()));
  protected readonly webphoneState = signal<WebphoneItemSize>('small');

  constructor() {
    const { formDirty$, formErrors$ } = this.editorStateController;
    const { profile, address } = this.form.controls;
    formDirty$.next(false);
    this.addressEditorService.clearErrors(); // they are about another member
    this.form.statusChanges.pipe(startWith(null), takeUntilDestroyed()).subscribe(() =>
      formErrors$.next({
        profile: profile.invalid,
        address: address.invalid,
        access_settings: false,
        role: false,
      }),
    );
    this.form.valueChanges
      .pipe(
        filter(() => this.form.dirty),
        takeUntilDestroyed(),
      )
      .subscribe(() => formDirty$.next(true));
  }

  /** Sends the changes of the form. */
  protected abstract send(update: UserDetailsUpdate): Promise<UserDetailsOperation>;
  /** Leaves the page after a success. The profile is missing if nothing had to change. */
  protected abstract leave(profile: User | undefined): Promise<unknown>;
  /** The role and the numbers, which not every page may change. */
  protected abstract getRights(): { role: string | null; access: NumbersAssignment | null };

  protected getSuccessText(name: string): string {
    return `User ${name} was updated`;
  }

  protected async save(): Promise<void> {
    const { profile, address } = this.form.controls;
    if (address.value) this.addressEditorService.validateAddress(address.value);
    await this.settle();
    if (!profile.value || this.form.invalid || this.loading()) return this.activateTabWithError();
    this.loading.set(true);
    const answer = await this.sendForm(profile.value);
    if (answer && isNotFail(answer.status) && !isPartialUpdate(answer.status)) {
      this.editorStateController.formDirty$.next(false);
      this.editorStateController.viewState$.next('profile'); // for the next member
      const { firstName, lastName } = profile.value;
      const saved = answer.data?.profile;
      const name = getFullUserName(saved ?? { first_name: firstName, last_name: lastName });
      this.toastNotifications.openSuccess(this.getSuccessText(name));
      // Who has not waited for the answer is elsewhere by now.
      if (!this.destroyRef.destroyed) await this.leave(saved);
      return;
    }
    this.loading.set(false);
    if (!answer) return;
    if (isPartialUpdate(answer.status)) this.handlePartialUpdate(answer);
    else this.handleOperationStatus(answer);
  }

  /** What the address provider refuses is left out of a save that is otherwise done. */
  private handlePartialUpdate(answer: UserDetailsOperation): void {
    this.handleAddressError(answer);
    this.handleOperationStatus(answer);
  }

  private handleAddressError({ errors, data }: UserDetailsOperation): void {
    const error = errors?.find(({ error_code: code }) => code === 'AddressProviderError');
    if (!error) return;
    this.toastNotifications.openWarning(error.message);
    const { address } = this.form.controls;
    if (data?.emergency_address && data.profile) {
      address.setValue(
        toEmergencyAddressSettings(data.emergency_address, data.profile.non_us_country),
      );
    }
    address.setErrors({ provider: true });
  }

  /** Marks the sections with errors, and shows the first of them. */
  private handleOperationStatus({ errors = [] }: OperationAnswer): void {
    if (errors.length === 0) return;
    const { profile, address } = this.form.controls;
    const has = (isOf: (code: string) => boolean) =>
      errors.some(({ error_code: code }) => isOf(code));
    if (has(isLoginOrExtensionOccupied) || has(isPhoneError)) profile.setErrors({ backend: true });
    if (has(isAddressError)) address.setErrors({ ...address.errors, backend: true });
    this.domainErrors.set(errors);
    this.activateTabWithError();
  }

  private activateTabWithError(): void {
    const { viewState$, formErrors$ } = this.editorStateController;
    if (formErrors$.value.profile) viewState$.next('profile');
    else if (formErrors$.value.address) viewState$.next('emergency');
  }

  /** Returns what the service has answered, also if it has refused, or null. */
  private async sendForm(
    value: MemberProfileMapper.ProfileFormValue,
  ): Promise<UserDetailsOperation | null> {
    const { address } = this.form.controls;
    const { role, access } = this.getRights();
    const settings = address.pristine ? null : address.value;
    const isOutsideUs = !!address.value?.non_us_country;
    const avatar = await this.readAvatar(value);
    if (avatar === undefined) return null;
    try {
      return await this.send({
        avatar_base64: avatar,
        profile: MemberProfileMapper.getProfileUpdate(value, role, isOutsideUs),
        emergency_address: settings && MemberProfileMapper.getAddressUpdate(settings),
        access_settings: access,
      });
    } catch (error) {
      // The service has shown the failure.
      const body: unknown = error instanceof HttpErrorResponse ? error.error : error;
      return isObjectOperationStatus(body) ? (body as UserDetailsOperation) : null;
    }
  }

  /** Undefined if the file is no longer there. */
  private async readAvatar({ avatar }: MemberProfileMapper.ProfileFormValue) {
    try {
      return await MemberProfileMapper.getAvatarApiUpdate(avatar);
    } catch (error) {
      console.error('[MemberFormPageBase.readAvatar]:', toLoggedError(error));
      this.toastNotifications.openDefaultError();
      return undefined;
    }
  }

  /** Waits until the checks of what was typed last are done. */
  private async settle(): Promise<void> {
    await firstValueFrom(
      this.form.statusChanges.pipe(
        startWith(this.form.status),
        filter((status) => status !== 'PENDING'),
      ),
    );
  }
}
