/*
 * Builds a form with a domain, one password and a list of names, and emits its value for the
 * parent to send. It starts with one empty name, or with the values of a failed attempt and their
 * errors showing. The state of a reactive form is not a signal, so the computed signals and the
 * error methods read `recomputeOnChanges` first. The names are also validated asynchronously,
 * using the current domain and the parent's `isUserExists`.
 */
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  output,
  viewChild,
  viewChildren,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  type FormControl,
  NonNullableFormBuilder,
  ReactiveFormsModule,
  Validators,
} from '@angular/forms';
import { duplicatesValidator } from '@core/forms/duplicates-validator.model';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { ModalWrapperComponent } from '../dialogs/modal-wrapper.component';
import {
  getDomainErrorText,
  getUserNameErrorText,
  loginDomainValidator,
  userEmailAsyncValidator,
  userNameValidator,
} from '../validation/invitation.model';
import {
  firstPasswordError,
  generatePassword,
  PASSWORD_HINT,
  passwordValidator,
} from '../validation/password.model';
import { BulkInviteGroupComponent } from './bulk-invite-group.component';
import { BulkInviteNameComponent } from './bulk-invite-name.component';
import {
  type BulkInviteValue,
  DefaultPasswordLength,
  MaxInvitesPerBulk,
} from './bulk-invite.model';

const SCROLL_DELAY_MS = 200;

/** The form for inviting up to 50 agents at once. */
@Component({
  selector: 'app-bulk-invite-view',
  imports: [
    BulkInviteGroupComponent,
    BulkInviteNameComponent,
    IconPlusComponent,
    InputComponent,
    ModalWrapperComponent,
    ReactiveFormsModule,
    ScrollbarComponent,
    TooltipDirective,
    VScrollDirective,
  ],
  templateUrl: './bulk-invite-view.component.html',
  styleUrl: './bulk-invite-view.component.scss',
})
export class BulkInviteViewComponent implements OnInit {
  readonly isUserExists = input.required<(email: string) => Promise<boolean>>();
  /** What the user entered for a failed invitation, so that they can correct it and try again. */
  readonly initialValue = input<BulkInviteValue | null>(null);
  readonly invite = output<BulkInviteValue>();
  readonly closed = output();

  private readonly injector = inject(Injector);
  private readonly formBuilder = inject(NonNullableFormBuilder);
  private readonly names = viewChildren(BulkInviteNameComponent);
  private readonly addButton = viewChild.required<ElementRef<HTMLElement>>('add');

  protected readonly max = MaxInvitesPerBulk;
  protected readonly passwordHint = PASSWORD_HINT;
  /**
   * The equal minimum and maximum give the generated password a fixed length. The check for
   * duplicates belongs to the array, because it has to compare the names with each other.
   */
  protected readonly form = this.formBuilder.group({
    domain: ['', [Validators.required, loginDomainValidator]],
    password: [
      generatePassword({
        minLength: DefaultPasswordLength,
        maxLength: DefaultPasswordLength,
        useSpecialSymbols: true,
      }),
      [Validators.required, passwordValidator],
    ],
    users: this.formBuilder.array<FormControl<string>>([], {
      validators: [
        Validators.required,
        duplicatesValidator({ removeDoubleSpaces: true, trim: true }),
      ],
    }),
  });
  /** Computed signals that read the form must call this to be recomputed after changes. */
  private readonly recomputeOnChanges = toSignal(this.form.events);
  protected readonly hasInput = computed(() => {
    this.recomputeOnChanges();
    return this.form.dirty;
  });
  /**
   * Tests `!valid` instead of `invalid`, because both `valid` and `invalid` are false while the
   * async name checks are pending, and the button must stay disabled then.
   */
  protected readonly isInviteDisabled = computed(() => {
    this.recomputeOnChanges();
    return this.form.pristine || !this.form.valid;
  });

  /**
   * Fills the form here and not in the constructor, because the inputs have no values yet at that
   * point.
   */
  ngOnInit(): void {
    const { domain, password, users } = this.form.controls;
    const initialValue = this.initialValue();
    if (!initialValue) {
      // `Validators.required` rejects an empty array, so the form needs at least one name, and
      // this gives the user a field to start with.
      users.push(this.createNameControl());
      return;
    }
    // The domain is set before the names are created, because their async validator reads it.
    domain.setValue(initialValue.domain);
    password.setValue(initialValue.password);
    for (const name of initialValue.users) users.push(this.createNameControl(name));
    this.showAllErrors();
  }

  /**
   * Returns null until the user has left the field, so an untouched form shows no errors.
   */
  protected findDomainError(): string | null {
    this.recomputeOnChanges();
    const { domain } = this.form.controls;
    return domain.touched ? getDomainErrorText(domain) : null;
  }

  protected findPasswordError(): string | null {
    this.recomputeOnChanges();
    const { password } = this.form.controls;
    return password.touched ? firstPasswordError(password.errors) : null;
  }

  /**
   * Duplicates are recorded as an error of the array, so they are read there and passed along with
   * the control, which holds its own errors.
   */
  protected findNameError(control: AbstractControl<string>): string | null {
    this.recomputeOnChanges();
    const duplicates: string[] = this.form.controls.users.errors?.['duplicates'];
    return control.touched ? getUserNameErrorText(control, duplicates) : null;
  }

  protected addNewUser(): void {
    const { users } = this.form.controls;
    // Callers have to check the limit first, as `goToNextName` does.
    if (users.length >= MaxInvitesPerBulk) {
      throw new Error('BulkInviteViewComponent::addNewUser: cannot add new user');
    }
    users.push(this.createNameControl());
    // The new field doesn't exist until the next render, so focusing it now would hit the previous
    // last name. The injector is passed because this method runs outside an injection context.
    afterNextRender(() => this.names().at(-1)?.focus(), { injector: this.injector });
    // The added row pushes the button down, so the scrolling waits until the row is there.
    setTimeout(
      () => this.addButton().nativeElement.scrollIntoView({ behavior: 'smooth', block: 'end' }),
      SCROLL_DELAY_MS,
    );
  }

  /** Makes Enter move the focus to the next name field. Otherwise, Enter would submit the form. */
  protected goToNextName(event: Event, index: number): void {
    if (!(event.target instanceof HTMLInputElement)) return; // Enter on the button removes the name
    event.preventDefault();
    const { users } = this.form.controls;
    // A blank name keeps the focus, so pressing Enter repeatedly can't add a series of empty
    // fields.
    if (!users.at(index).value.trim()) return;
    // With three names, Enter in the second one (index 1) focuses the third. In the third one
    // there is no next name, so a fourth is added if the limit allows it.
    const nextName = this.names()[index + 1];
    if (nextName) nextName.focus();
    else if (users.length < MaxInvitesPerBulk) this.addNewUser();
  }

  protected submit(): void {
    if (this.form.invalid) throw new Error('BulkInviteViewComponent::submit: form is invalid');
    // `getRawValue` has a type with all fields present, whereas `value` would make them optional.
    this.invite.emit(this.form.getRawValue());
  }

  /**
   * Shows errors immediately when the form reopens after a failed invitation. Some agents may have
   * been added anyway, so their names are taken.
   */
  private showAllErrors(): void {
    // Without this, `isInviteDisabled` would block sending the same values again, because setting
    // them from code leaves the form pristine. The touched state below is what the error methods
    // test.
    this.form.markAsDirty();
    this.form.markAllAsTouched();
  }

  private createNameControl(name = ''): FormControl<string> {
    return this.formBuilder.control(name, {
      validators: [Validators.required, userNameValidator],
      asyncValidators: userEmailAsyncValidator({
        // Both options are functions, so a check uses the domain and the input as they are when it
        // runs, not as they were when the control was created.
        domain: () => this.form.controls.domain.value,
        isUserExists: (email) => this.isUserExists()(email),
      }),
    });
  }
}
