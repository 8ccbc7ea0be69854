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
import { WindowUnloadController } from '@core/platform/window-unload.controller';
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
import { filter, finalize, firstValueFrom, startWith } from 'rxjs';
import { EditorStateController } from '../editor-state.controller';
import * as MemberProfileMapper from '../profile-form/member-profile-mapper.model';
import { isAddressError, isLoginOrExtensionOccupied, isPhoneError } from '../save-errors.model';
import { isSameAddress, type MemberFormValue } from './member-changes.model';

const UNLOAD_KEY = 'member-editor';

/** Requires an emergency address for members in the US and Canada. */
const emergencyAddressValidator =
  (addressEditorService: AddressEditorService) =>
  ({ value }: AbstractControl<EmergencyAddressSettings | null>): ValidationErrors | null => {
    if (!value) return null;
    if (!value.non_us_country && !value.emergency_address) return { address_required: true };
    const isValid = addressEditorService.validateAddress(value, { markErrors: false });
    return isValid ? null : { address: true };
  };

/** The base class of all pages that edit a member. Contains the form and saves it. */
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
  /** Computed signals that read the form must call this to be recomputed after changes. */
  private readonly recomputeOnChanges = toSignal(this.form.events);

  /**
   * The form's value when it was last loaded or saved. Comparing the form with this value shows
   * what the user has changed.
   */
  private initialForm: MemberFormValue | null = null;

  /** True until the member has been loaded, and while the member is being saved or deleted. */
  protected readonly loading = signal(true);
  private readonly isSaving = toSignal(this.editorStateController.saving$);
  /** The errors that the backend returned for the last save. */
  protected readonly domainErrors = signal<readonly OperationError[]>([]);
  protected readonly showAddressError = computed(() =>
    this.domainErrors().some(({ error_code: code }) => isAddressError(code)),
  );
  /** Why the form can't be saved. Null if it can be saved, or while it is loading or saving. */
  protected readonly saveLock = computed(() => {
    this.recomputeOnChanges();
    if (this.loading() || this.isSaving()) return null;
    if (this.form.controls.address.invalid) return 'Enter a valid emergency address';
    if (this.form.invalid) return 'Check the personal information';
    return this.form.pristine ? 'There are no changes to save' : null;
  });
  protected readonly isSaveDisabled = computed(
    () => this.loading() || !!this.isSaving() || !!this.saveLock(),
  );
  private readonly viewState = toSignal(this.editorStateController.viewState$);
  /**
   * The visible section. Always the profile during loading, because the other sections have no
   * loading placeholders.
   */
  protected readonly section = computed(() => (this.loading() ? 'profile' : this.viewState()));
  protected readonly webphoneState = signal<WebphoneItemSize>('small');

  constructor() {
    const { formDirty$, formErrors$ } = this.editorStateController;
    const { profile, address, role } = this.form.controls;
    formDirty$.next(false);
    const unloadController = inject(WindowUnloadController);
    const setUnfinished = (isUnfinished: boolean) =>
      unloadController.updateBeforeUnloadValue(UNLOAD_KEY, isUnfinished);
    formDirty$
      .pipe(
        takeUntilDestroyed(),
        finalize(() => setUnfinished(false)),
      )
      .subscribe(setUnfinished);
    this.addressEditorService.clearErrors(); // The errors belong to the previous member
    this.form.statusChanges.pipe(startWith(null), takeUntilDestroyed()).subscribe(() =>
      formErrors$.next({
        profile: profile.invalid || role.invalid, // The role is part of the profile section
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
        // Marks missing address fields, because the form can't be saved without them.
        if (address.value) this.addressEditorService.validateAddress(address.value);
      });
  }

  /** Sends the changes to the backend. `picture` is null if the user hasn't changed the picture. */
  protected abstract sendMember(
    editedForm: MemberFormValue,
    initialForm: MemberFormValue,
    picture: string | null,
  ): Promise<UserDetailsOperation>;
  /**
   * Leaves the page after a successful save. `profile` is missing if the backend didn't return it.
   */
  protected abstract leavePage(profile: User | undefined): Promise<unknown>;

  protected getSuccessText(name: string): string {
    return `User ${name} was updated`;
  }

  /** Fills the form and shows it in place of the loading placeholders. */
  protected fillForm(value: MemberFormValue): void {
    this.form.setValue(value);
    this.initialForm = value;
    this.form.markAsPristine();
    this.loading.set(false);
  }

  protected async save(): Promise<void> {
    const { saving$ } = this.editorStateController;
    if (this.loading() || saving$.value) return;
    saving$.next(true);
    const { savedMember, hasUserClickedLink } = await this.saveForm()
      .then((member) => ({
        savedMember: member,
        hasUserClickedLink: !!this.router.currentNavigation(),
      }))
      .finally(() => saving$.next(false));
    // If the user clicked a link during the save, the linked page opens instead of the usual one.
    if (savedMember && !hasUserClickedLink) await this.leavePage(savedMember.profile);
  }

  /** Returns the saved member, or null if the form is invalid or saving failed. */
  private async saveForm(): Promise<{ profile?: User } | null> {
    const { address } = this.form.controls;
    if (address.value) this.addressEditorService.validateAddress(address.value);
    await this.waitForValidation();
    const { profile, ...sections } = this.form.getRawValue();
    if (!profile || !this.initialForm || this.form.invalid) {
      this.activateTabWithError();
      return null;
    }
    this.loading.set(true);
    const editedForm = { profile, ...sections };
    const answer = await this.sendForm(editedForm, this.initialForm);
    const isPartlySaved = !!answer && isPartialUpdate(answer.status);
    const isSaved = !!answer && isNotFail(answer.status) && !isPartlySaved;
    if (isSaved) {
      this.reportSuccess(answer, profile);
      return answer.data ?? {};
    }
    this.loading.set(false);
    if (isPartlySaved) this.handlePartialUpdate(answer, editedForm);
    else if (answer) this.handleOperationStatus(answer);
    return null;
  }

  private reportSuccess(
    { data }: UserDetailsOperation,
    { firstName, lastName }: MemberProfileMapper.ProfileFormValue,
  ): void {
    this.editorStateController.formDirty$.next(false);
    this.editorStateController.viewState$.next('profile'); // Resets the section for the next member
    const enteredNames = { first_name: firstName, last_name: lastName };
    const fullName = getFullUserName(data?.profile ?? enteredNames);
    this.toastNotifications.openSuccess(this.getSuccessText(fullName));
  }

  /** Handles a save where the backend refused only the address and saved everything else. */
  private handlePartialUpdate(answer: UserDetailsOperation, editedForm: MemberFormValue): void {
    this.initialForm = { ...editedForm, address: this.initialForm?.address ?? null };
    this.handleAddressError(answer);
    this.handleOperationStatus(answer);
  }

  /** Keeps the refused address in the form, unless a colleague has saved another address. */
  private handleAddressError({ errors, data }: UserDetailsOperation): void {
    const addressError = errors?.find(({ error_code: code }) => code === 'AddressProviderError');
    if (!addressError) return;
    this.toastNotifications.openWarning(addressError.message);
    this.showAddressOfColleague(data);
    this.form.controls.address.setErrors({ provider: true });
  }

  /** Shows the address that a colleague has saved since the user opened the form. */
  private showAddressOfColleague(data: UserDetailsOperation['data']): void {
    if (!data?.emergency_address || !data.profile || !this.initialForm) return;
    const storedAddress = toEmergencyAddressSettings(
      data.emergency_address,
      data.profile.non_us_country,
    );
    if (isSameAddress(storedAddress, this.initialForm.address)) return;
    this.form.controls.address.setValue(storedAddress);
    this.initialForm = { ...this.initialForm, address: storedAddress };
  }

  /**
   * Marks the sections in which the backend found errors, and opens the first of these sections.
   */
  private handleOperationStatus({ errors = [] }: OperationAnswer): void {
    if (errors.length === 0) return;
    const { profile, address } = this.form.controls;
    const errorCodes = errors.map(({ error_code: code }) => code);
    const isProfileRefused =
      errorCodes.some(isLoginOrExtensionOccupied) || errorCodes.some(isPhoneError);
    if (isProfileRefused) profile.setErrors({ backend: true });
    if (errorCodes.includes('RoleNotFound')) this.requireAnotherRole();
    if (errorCodes.some(isAddressError)) address.setErrors({ ...address.errors, backend: true });
    this.domainErrors.set(errors);
    this.activateTabWithError();
  }

  /** Clears the role and makes it required, because the selected role was deleted. */
  private requireAnotherRole(): void {
    const { role } = this.form.controls;
    role.addValidators(Validators.required);
    role.setValue(null);
  }

  private activateTabWithError(): void {
    const { viewState$, formErrors$ } = this.editorStateController;
    if (formErrors$.value.profile) viewState$.next('profile');
    else if (formErrors$.value.address) viewState$.next('emergency');
  }

  /**
   * Returns the backend's response, which can be a refusal. Returns null if the picture can't be
   * read or the backend doesn't respond.
   */
  private async sendForm(
    editedForm: MemberFormValue,
    initialForm: MemberFormValue,
  ): Promise<UserDetailsOperation | null> {
    try {
      const picture = await MemberProfileMapper.getAvatarApiUpdate(
        editedForm.profile.avatar,
        initialForm.profile.avatar,
      );
      return await this.sendMember(editedForm, initialForm, picture);
    } catch (error) {
      // `UserDetailsService` has already shown the error.
      const possibleAnswer: unknown = error instanceof HttpErrorResponse ? error.error : error;
      return isObjectOperationStatus(possibleAnswer)
        ? (possibleAnswer as UserDetailsOperation)
        : null;
    }
  }

  /** Waits until the asynchronous validators have finished. */
  private async waitForValidation(): Promise<void> {
    await firstValueFrom(
      this.form.statusChanges.pipe(
        startWith(this.form.status),
        filter((status) => status !== 'PENDING'),
      ),
    );
  }
}
