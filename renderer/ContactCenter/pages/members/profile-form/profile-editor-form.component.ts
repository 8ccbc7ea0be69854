/*
 * Wraps an inner reactive form as a single control of the page's form. `writeValue` fills the
 * inner form silently, and later changes go out through `report` as a trimmed value. `validate`
 * condenses the state of all fields into one result and waits for pending checks, while
 * `validateAgain` makes the outer form ask again when the inner status changes. Errors from a
 * failed save are attached to the field that caused them by remembering the refused value and
 * validating that field again.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  type AsyncValidator,
  type ControlValueAccessor,
  FormControl,
  type FormControlStatus,
  NG_ASYNC_VALIDATORS,
  NG_VALUE_ACCESSOR,
  NonNullableFormBuilder,
  ReactiveFormsModule,
  type ValidationErrors,
  Validators,
} from '@angular/forms';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isSamePhone, phoneValidator } from '@core/utils/phone-utils.model';
import type { OperationError } from '@core/utils/operation-status.model';
import { isDefined } from '@core/utils/value-utils.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { getFullUserName } from '@data/users/user-rules.model';
import { type User, UserRole } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { emailValidator } from '@ui-kit/validators/email.validator';
import {
  debounceTime,
  distinctUntilChanged,
  first,
  map,
  type Observable,
  of,
  startWith,
} from 'rxjs';
import {
  EmailError,
  emailErrorMessages,
  ExtensionError,
  extensionErrorMessages,
  extensionValidator,
  findErrorText,
  ForwardingPhoneError,
  forwardingPhoneErrorMessages,
  loginOccupiedValidator,
  validateTrimmed,
} from '../validation/profile-errors.model';
import { type AvatarError, AvatarEditorComponent } from './avatar-editor.component';
import { EditorContextQuery } from './editor-context.query';
import { EditorContextService } from './editor-context.service';
import {
  forwardingOccupancyValidator,
  internationalForwardingValidator,
} from './forwarding.validators';
import { FORWARDING_COUNT, type ProfileFormValue } from './member-profile-mapper.model';
import { RefusedValue } from './refused-value.model';
import { TimezoneSelectorComponent } from './timezone-selector.component';

const STATUS_DEBOUNCE_MS = 400;

/**
 * Codes that aren't listed here give undefined, and `showFieldError` then leaves the phone fields
 * alone.
 */
const phoneErrorsByCode: Partial<Record<string, ForwardingPhoneError>> = {
  InternationalPhoneNotAllowed: ForwardingPhoneError.IsInternational,
  PhoneIsBusinessNumber: ForwardingPhoneError.IsBusinessNumber,
  PhoneOccupied: ForwardingPhoneError.Occupied,
};

/**
 * The value has to be recorded first, because the validation at the end is what turns it into an
 * error. Marking the control as touched makes `findError` show the message in invitations too, and
 * marking it as dirty keeps `validate` from treating the form as unchanged.
 */
function markAsRefused(
  control: AbstractControl<string>,
  refusedValue: RefusedValue,
  error: string,
): void {
  refusedValue.refuse(control.value, error);
  control.markAsTouched();
  control.markAsDirty();
  control.updateValueAndValidity();
}

/** A form control for a member's profile: picture, names, login, numbers and time zone. */
@Component({
  selector: 'app-profile-editor-form',
  imports: [
    AvatarEditorComponent,
    InputComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    TimezoneSelectorComponent,
  ],
  templateUrl: './profile-editor-form.component.html',
  styleUrl: './profile-editor-form.component.scss',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: ProfileEditorFormComponent, multi: true },
    { provide: NG_ASYNC_VALIDATORS, useExisting: ProfileEditorFormComponent, multi: true },
  ],
})
export class ProfileEditorFormComponent implements ControlValueAccessor, AsyncValidator {
  readonly isInvitation = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  /** The member being edited. Missing when inviting a new member. */
  readonly userProfile = input<User | null>();
  /** The errors that the backend returned for the last save. */
  readonly externalErrors = input<readonly OperationError[]>([]);

  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly editorContextQuery = inject(EditorContextQuery);
  private readonly editorContextService = inject(EditorContextService);
  private readonly formBuilder = inject(NonNullableFormBuilder);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);

  private readonly extensions = toSignal(this.editorContextQuery.occupiedExtensions$);
  private readonly logins = toSignal(this.usersQuery.withLoading(this.usersQuery.allLogins$));
  /**
   * Each phone field has its own entry, and the index here equals the index in the form's `phones`
   * array. `showPhoneError` relies on that.
   */
  private readonly refusedValues = {
    email: new RefusedValue(),
    extension: new RefusedValue(),
    phones: Array.from({ length: FORWARDING_COUNT }, () => new RefusedValue()),
  };
  /** The profile that the form was last filled with, without the user's changes. */
  protected readonly writtenValue = signal<ProfileFormValue | null>(null);

  /**
   * Angular validates a control while creating it, so the signals and refused values that these
   * validators read must be declared above the form. The arrow functions keep `this` for the
   * validation methods and read the current profile, logins and extensions on each run.
   * Asynchronous validators start only after the synchronous ones of the same control have passed,
   * so an incomplete phone number causes no lookup.
   */
  protected readonly form = this.formBuilder.group({
    avatar: new FormControl<ProfileFormValue['avatar']>(null),
    firstName: ['', validateTrimmed(Validators.required)],
    lastName: ['', validateTrimmed(Validators.required)],
    email: [
      '',
      [
        validateTrimmed(Validators.required),
        validateTrimmed(emailValidator),
        validateTrimmed((control) => this.validateLogin(control)),
        this.refusedValues.email.validate,
      ],
    ],
    extension: [
      '',
      [
        validateTrimmed(Validators.required),
        validateTrimmed((control) => this.validateExtension(control)),
        this.refusedValues.extension.validate,
      ],
    ],
    phones: this.formBuilder.array(
      this.refusedValues.phones.map(({ validate }) =>
        this.formBuilder.control('', {
          validators: [phoneValidator({ minLength: 11 }), validate],
          asyncValidators: [
            forwardingOccupancyValidator(
              { usersQuery: this.usersQuery, businessNumbersQuery: this.businessNumbersQuery },
              () => this.userProfile()?.phones ?? [],
            ),
            internationalForwardingValidator(this.configStateQuery),
          ],
        }),
      ),
    ),
    timezone: '',
  });
  /** Computed signals that read the form must call this to be recomputed after changes. */
  private readonly recomputeOnChanges = toSignal(this.form.events);

  /**
   * `as const` keeps the names as literal types, so they can serve as typed keys of the form's
   * controls and of `messages`.
   */
  protected readonly nameFields = [
    { name: 'firstName', label: 'First & Middle name' },
    { name: 'lastName', label: 'Last name' },
  ] as const;
  protected readonly messages = {
    firstName: { required: 'First name required' },
    lastName: { required: 'Last name required' },
    email: emailErrorMessages,
    extension: extensionErrorMessages,
    phone: forwardingPhoneErrorMessages,
  };
  protected readonly name = computed(() => {
    this.recomputeOnChanges();
    const { firstName, lastName } = this.form.getRawValue();
    return getFullUserName({ first_name: firstName, last_name: lastName });
  });
  /** Only administrators may change their own extension. */
  protected readonly isExtensionLocked = computed(() => {
    // In an invitation there is no profile, so the extension stays editable.
    const user = this.userProfile();
    return !!user?.is_me && user.role !== UserRole.TenantAdmin;
  });
  /**
   * The logins and extensions are required because the validators treat missing data as nothing
   * being occupied. An invitation has no profile, but still needs a value written by the outer
   * form.
   */
  protected readonly isReady = computed(
    () =>
      !this.loading() &&
      !!this.writtenValue() &&
      !!this.extensions() &&
      !!this.logins() &&
      (this.isInvitation() || !!this.userProfile()),
  );

  /**
   * Both callbacks do nothing until Angular registers the real ones, so the subscriptions in the
   * constructor can call them at any time.
   */
  private report: (value: ProfileFormValue) => void = () => undefined;
  private validateAgain: () => void = () => undefined;

  constructor() {
    const { extension } = this.form.controls;
    // Locking isn't a change by the user, so no event is emitted and nothing is reported. A
    // disabled control is also exempt from validation, so a locked extension can't block saving.
    effect(() => {
      if (this.isExtensionLocked()) extension.disable({ emitEvent: false });
      else extension.enable({ emitEvent: false });
    });
    effect(() => {
      const errors = this.externalErrors();
      // Showing an error runs validators that read signals such as `extensions`. Without
      // `untracked`, the effect would depend on them, and the reload started for an occupied
      // extension could trigger it again and refuse whatever the field contains by then.
      untracked(() => errors.forEach((error) => this.showFieldError(error)));
    });
    // Reports `getValue()` instead of the emitted value, which is untrimmed and lacks the login.
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.report(this.getValue()));
    // Asynchronous validators can finish long after the last input, so the form of the page has to
    // validate this control again.
    this.form.statusChanges
      .pipe(distinctUntilChanged(), takeUntilDestroyed())
      .subscribe(() => this.validateAgain());
  }

  writeValue(value: ProfileFormValue | null): void {
    this.writtenValue.set(value);
    // Null leaves the fields as they are, but makes `isReady` false.
    if (!value) return;
    const { avatar, firstName, lastName, email, extension, phones, timezone } = value;
    // `reset` also makes the form pristine and untouched, so `validate` sees a freshly written
    // member as unchanged. Without `emitEvent: false`, the written value would be reported back as
    // a user's change. The phones are fitted to the three fields: one stored number is followed by
    // two empty strings, and a fourth would be left out.
    this.form.reset(
      {
        avatar,
        firstName,
        lastName,
        email,
        extension: extension ?? '',
        phones: Array.from({ length: FORWARDING_COUNT }, (_, index) => phones[index] ?? ''),
        timezone,
      },
      { emitEvent: false },
    );
  }

  registerOnChange(report: (value: ProfileFormValue) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {
    // Not needed, because the fields of the inner form track whether they were touched.
  }

  registerOnValidatorChange(validateAgain: () => void): void {
    this.validateAgain = validateAgain;
  }

  /**
   * The unchanged profile of an existing member is always valid. Otherwise, a missing field would
   * prevent the user from saving other sections.
   */
  validate(): Observable<ValidationErrors | null> {
    const { form } = this;
    // An invitation is checked even when pristine, because its empty required fields must block
    // sending.
    const isUnchangedMember = form.pristine && !this.isInvitation();
    if (isUnchangedMember) return of(null);
    // A pending form isn't invalid yet, so it passes this check and waits below. Known errors are
    // answered without the delay.
    if (form.invalid) return of({ invalid: true });
    return this.whenValidated().pipe(
      map((status) => (status === 'VALID' ? null : { invalid: true })),
    );
  }

  /** Emits the form's status once the asynchronous validators have finished. */
  private whenValidated(): Observable<FormControlStatus> {
    // The current status comes first, because `statusChanges` stays silent if the form has already
    // settled. A status counts once it has lasted 400 ms: with PENDING at 100 ms and VALID at 350
    // ms, the result comes at 750 ms. A longer PENDING is skipped, and `first` completes the
    // observable as Angular requires.
    return this.form.statusChanges.pipe(
      startWith(this.form.status),
      debounceTime(STATUS_DEBOUNCE_MS),
      first((status) => status !== 'PENDING'),
    );
  }

  /**
   * Returns the error message to show for a field. When editing a member, all errors appear after
   * the first change. In an invitation, an error appears after the user has left the field.
   */
  protected findError(control: AbstractControl, messages: Readonly<Record<string, string>>) {
    // The control's state isn't a signal, so this call is what makes a template or computed signal
    // that uses the message update.
    this.recomputeOnChanges();
    const isShown = control.touched || (this.form.dirty && !this.isInvitation());
    return isShown ? findErrorText(control.errors, messages) : null;
  }

  protected refuseAvatar({ fileSize }: AvatarError): void {
    const limit = `${fileSize.maxSize}MB`;
    this.toastNotificationsService.openError(`Maximum allowed image size is ${limit}`);
  }

  private getValue(): ProfileFormValue {
    // `getRawValue` includes disabled controls, so the extension is taken out here and added back
    // only if it may be edited.
    const { firstName, lastName, email, extension, ...otherFields } = this.form.getRawValue();
    const value: ProfileFormValue = {
      ...otherFields,
      firstName: firstName.trim(),
      lastName: lastName.trim(),
      email: email.trim(),
      login: this.writtenValue()?.login ?? '',
    };
    const isExtensionEditable = this.form.controls.extension.enabled;
    // Leaving the key out, instead of sending an empty string, marks the extension as one the user
    // may not change.
    return isExtensionEditable ? { ...value, extension: extension.trim() } : value;
  }

  private validateLogin(control: AbstractControl<string>): ValidationErrors | null {
    // The member's own email and login are passed along, since they are among the taken logins
    // themselves. An invitation has no profile, which gives an empty list.
    const { email, login } = this.userProfile() ?? {};
    const own = [email, login].filter(isDefined);
    return loginOccupiedValidator(this.logins() ?? new Set(), own)(control);
  }

  private validateExtension(control: AbstractControl<string>): ValidationErrors | null {
    // Until the extensions are loaded, none counts as occupied. `isReady` is false during that
    // time.
    const extensions = this.extensions() ?? { reserved: [], occupied: [] };
    return extensionValidator(extensions, this.userProfile()?.extension)(control);
  }

  /** Shows an error from the backend at the field that caused it. */
  private showFieldError({ error_code: code, attempted_value: attemptedValue }: OperationError) {
    const { email, extension } = this.form.controls;
    // The form has no login field, so an occupied login is shown at the email.
    if (code === 'LoginOccupied') {
      markAsRefused(email, this.refusedValues.email, EmailError.Occupied);
    }
    if (code === 'ExtensionOccupied') {
      markAsRefused(extension, this.refusedValues.extension, ExtensionError.Occupied);
      // Not awaited, because the refused value already marks the field. The reload only brings the
      // reserved extensions up to date for later checks.
      void this.editorContextService.refreshOccupacy();
    }
    const phoneError = phoneErrorsByCode[code];
    // The code alone doesn't tell which of the phone fields is meant, so without the attempted
    // value no field is marked.
    if (phoneError && attemptedValue) this.showPhoneError(attemptedValue, phoneError);
  }

  private showPhoneError(refusedPhone: string, error: ForwardingPhoneError): void {
    const { controls } = this.form.controls.phones;
    // If the user has changed the number in the meantime, the index is -1, both lookups give
    // undefined and nothing is marked. If two fields hold the same number, only the first is
    // marked.
    const index = controls.findIndex(({ value }) => isSamePhone(value, refusedPhone));
    const [control, refusedValue] = [controls[index], this.refusedValues.phones[index]];
    if (control && refusedValue) markAsRefused(control, refusedValue, error);
  }
}
