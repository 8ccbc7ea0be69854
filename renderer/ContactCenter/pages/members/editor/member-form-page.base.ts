import { HttpErrorResponse } from '@angular/common/http';
import { computed, Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidationErrors,
  Validators,
} from '@angular/forms';
import { Router } from '@angular/router';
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
} from '@data/user-details/user-details.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { filter, firstValueFrom, startWith } from 'rxjs';
import { EditorStateController } from '../editor-state.controller';
import * as MemberProfileMapper from '../profile-form/member-profile-mapper.model';
import { isAddressError, isLoginOrExtensionOccupied, isPhoneError } from '../save-errors.model';
import { isSameAddress, type MemberFormValue } from './member-changes.model';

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
  protected readonly editorStateController = inject(EditorStateController);
  protected readonly router = inject(Router);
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

  /** What the form began with, or what the last save has stored. */
  private opened: MemberFormValue | null = null;

  /** While the form is being filled or saved. */
  protected readonly loading = signal(true);
  private readonly isSaving = toSignal(this.editorStateController.saving$);
  /** What the service has refused at the last save. */
  protected readonly domainErrors = signal<readonly OperationError[]>([]);
  protected readonly showAddressError = computed(() =>
    this.domainErrors().some(({ error_code: code }) => isAddressError(code)),
  );
  /** Says why the form can't be saved. Null if it can, and while it is being filled or saved. */
  protected readonly saveLock = computed(() => {
    this.changes(); // controls are no signals
    if (this.loading() || this.isSaving()) return null;
    if (this.form.controls.address.invalid) return 'Enter a valid emergency address';
    if (this.form.invalid) return 'Check the personal information';
    return this.form.pristine ? 'There are no changes to save' : null;
  });
  protected readonly isSaveDisabled = computed(
    () => this.loading() || !!this.isSaving() || !!this.saveLock(),
  );
  private readonly viewState = toSignal(this.editorStateController.viewState$);
  /** The section on show. The profile has the placeholders, and nothing is typed meanwhile. */
  protected readonly section = computed(() => (this.loading() ? 'profile' : this.viewState()));
  protected readonly webphoneState = signal<WebphoneItemSize>('small');

  constructor() {
    const { formDirty$, formErrors$ } = this.editorStateController;
    const { profile, address, role } = this.form.controls;
    formDirty$.next(false);
    this.addressEditorService.clearErrors(); // they are about another member
    this.form.statusChanges.pipe(startWith(null), takeUntilDestroyed()).subscribe(() =>
      formErrors$.next({
        profile: profile.invalid || role.invalid, // they share a section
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
      .subscribe(() => {
        formDirty$.next(true);
        // An address that lacks something holds up every change.
        if (address.value) this.addressEditorService.validateAddress(address.value);
      });
  }

  /** Sends the changes of the form. The picture is null if it stays as it is. */
  protected abstract send(
    edited: MemberFormValue,
    opened: MemberFormValue,
    picture: string | null,
  ): Promise<UserDetailsOperation>;
  /** Leaves the page after a success. The profile is missing if nothing had to change. */
  protected abstract leave(profile: User | undefined): Promise<unknown>;

  protected getSuccessText(name: string): string {
    return `User ${name} was updated`;
  }

  /** Fills the form, which the user may change from now on. */
  protected start(value: MemberFormValue): void {
    this.form.setValue(value);
    this.opened = value;
    this.form.markAsPristine();
    this.loading.set(false);
  }

  protected async save(): Promise<void> {
    const { saving$ } = this.editorStateController;
    if (this.loading() || saving$.value) return;
    saving$.next(true);
    let isLeaving = false;
    const saved = await this.saveForm().finally(() => {
      // Whoever has clicked on another page meanwhile goes there.
      isLeaving = !!this.router.currentNavigation();
      saving$.next(false);
    });
    if (saved && !isLeaving) await this.leave(saved.profile);
  }

  /** Returns what was saved, or null if something stands against it. */
  private async saveForm(): Promise<{ profile?: User } | null> {
    const { address } = this.form.controls;
    if (address.value) this.addressEditorService.validateAddress(address.value);
    await this.settle();
    const { profile, ...sections } = this.form.getRawValue();
    if (!profile || !this.opened || this.form.invalid) {
      this.activateTabWithError();
      return null;
    }
    this.loading.set(true);
    const edited = { profile, ...sections };
    const answer = await this.sendForm(edited, this.opened);
    if (answer && isNotFail(answer.status) && !isPartialUpdate(answer.status)) {
      this.editorStateController.formDirty$.next(false);
      this.editorStateController.viewState$.next('profile'); // for the next member
      const names = { first_name: profile.firstName, last_name: profile.lastName };
      const name = getFullUserName(answer.data?.profile ?? names);
      this.toastNotifications.openSuccess(this.getSuccessText(name));
      return answer.data ?? {};
    }
    this.loading.set(false);
    if (answer && isPartialUpdate(answer.status)) this.handlePartialUpdate(answer, edited);
    else if (answer) this.handleOperationStatus(answer);
    return null;
  }

  /** What the address provider refuses is left out of a save that is otherwise done. */
  private handlePartialUpdate(answer: UserDetailsOperation, edited: MemberFormValue): void {
    this.opened = { ...edited, address: this.opened?.address ?? null };
    this.handleAddressError(answer);
    this.handleOperationStatus(answer);
  }

  /** What was typed stays, unless the service has another address now than before. */
  private handleAddressError({ errors, data }: UserDetailsOperation): void {
    const error = errors?.find(({ error_code: code }) => code === 'AddressProviderError');
    if (!error) return;
    this.toastNotifications.openWarning(error.message);
    const { address } = this.form.controls;
    if (data?.emergency_address && data.profile && this.opened) {
      const stored = toEmergencyAddressSettings(
        data.emergency_address,
        data.profile.non_us_country,
      );
      if (!isSameAddress(stored, this.opened.address)) {
        address.setValue(stored);
        this.opened = { ...this.opened, address: stored };
      }
    }
    address.setErrors({ provider: true });
  }

  /** Marks the sections with errors, and shows the first of them. */
  private handleOperationStatus({ errors = [] }: OperationAnswer): void {
    if (errors.length === 0) return;
    const { profile, address, role } = this.form.controls;
    const has = (isOf: (code: string) => boolean) =>
      errors.some(({ error_code: code }) => isOf(code));
    if (has(isLoginOrExtensionOccupied) || has(isPhoneError)) profile.setErrors({ backend: true });
    if (has((code) => code === 'RoleNotFound')) {
      role.addValidators(Validators.required); // the own profile has none
      role.setValue(null);
    }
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
    edited: MemberFormValue,
    opened: MemberFormValue,
  ): Promise<UserDetailsOperation | null> {
    const picture = await this.readPicture(edited.profile.avatar, opened.profile.avatar);
    if (picture === undefined) return null;
    try {
      return await this.send(edited, opened, picture);
    } catch (error) {
      // The service has shown the failure.
      const body: unknown = error instanceof HttpErrorResponse ? error.error : error;
      return isObjectOperationStatus(body) ? (body as UserDetailsOperation) : null;
    }
  }

  /** Undefined if the file is no longer there. */
  private async readPicture(
    ...pictures: Parameters<typeof MemberProfileMapper.getAvatarApiUpdate>
  ): Promise<string | null | undefined> {
    try {
      return await MemberProfileMapper.getAvatarApiUpdate(...pictures);
    } catch (error) {
      console.error('[MemberFormPageBase.readPicture]:', toLoggedError(error));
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
