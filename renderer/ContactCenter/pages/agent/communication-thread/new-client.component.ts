/*
 * Collects a name and a phone number and asks ContactsController to create the contact. One field
 * with visible text is enough to save, so a client may have just a name or just a number. While a
 * save runs, isSaving blocks a second one. If the number is taken, owner fills the alert and the
 * fields keep their text for correction.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';
import { ContactsController } from '@data/interactions/contacts.controller';
import { AutoFocusDirective } from '@ui-kit/directives/auto-focus.directive';
import { map } from 'rxjs';

/**
 * With nonNullable the value is typed as a string and a reset restores '', so save() can trim
 * without null checks.
 */
const createField = () => new FormControl('', { nonNullable: true });

/** Adds a client, who is then open. */
@Component({
  selector: 'app-new-client',
  imports: [AutoFocusDirective, ReactiveFormsModule],
  template: `
    <h2>Add client</h2>
    <form [formGroup]="form" (ngSubmit)="save()">
      <label>First name <input appAutoFocus formControlName="firstName" /></label>
      <label>Last name <input formControlName="lastName" /></label>
      <label>Phone number <input type="tel" formControlName="phone" /></label>
      @if (owner(); as owner) {
        <p role="alert">This number belongs to {{ owner }}</p>
      }
      <div>
        <button type="submit" class="accent" [disabled]="isEmpty() || isSaving()">Save</button>
        <button type="button" class="secondary" (click)="cancel()">Cancel</button>
      </div>
    </form>
  `,
  styleUrl: './new-client.component.scss',
})
export class NewClientComponent {
  private readonly contactsController = inject(ContactsController);

  protected readonly form = new FormGroup({
    firstName: createField(),
    lastName: createField(),
    phone: createField(),
  });
  /**
   * Spaces alone count as empty, because the joined values are trimmed: ' ', '' and '' give true.
   * valueChanges is silent until the first edit, hence the initial true.
   */
  protected readonly isEmpty = toSignal(
    this.form.valueChanges.pipe(map((fields) => !Object.values(fields).join('').trim())),
    { initialValue: true },
  );
  protected readonly isSaving = signal(false);
  /** Who has the number already. */
  protected readonly owner = signal<string | null>(null);

  protected async save(): Promise<void> {
    if (this.isSaving()) return;
    const { firstName, lastName, phone } = this.form.getRawValue();
    this.isSaving.set(true);
    this.owner.set(null);
    try {
      await this.contactsController.createContact(firstName.trim(), lastName.trim(), phone.trim());
    } catch (error) {
      // Only a duplicate is explained in the form. Other errors reject the promise of save(),
      // after the finally block has enabled saving again.
      if (!(error instanceof ContactDuplicatedError)) throw error;
      this.owner.set(error.name || error.phone);
    } finally {
      this.isSaving.set(false);
    }
  }

  protected cancel(): void {
    void this.contactsController.deleteContact('new_contact');
  }
}
