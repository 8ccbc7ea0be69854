import { Component, inject, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';
import { ContactsController } from '@data/interactions/contacts.controller';

const createField = () => new FormControl('', { nonNullable: true });

/** Adds a client, who is then open. */
@Component({
  selector: 'app-new-client',
  imports: [ReactiveFormsModule],
  template: `
    <h2>Add client</h2>
    <form [formGroup]="form" (ngSubmit)="save()">
      <label>First name <input formControlName="firstName" /></label>
      <label>Last name <input formControlName="lastName" /></label>
      <label>Phone number <input type="tel" formControlName="phone" /></label>
      @if (owner(); as owner) {
        <p role="alert">This number belongs to {{ owner }}</p>
      }
      <div>
        <button type="submit" class="accent">Save</button>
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
  /** Who has the number already. */
  protected readonly owner = signal<string | null>(null);

  protected async save(): Promise<void> {
    const { firstName, lastName, phone } = this.form.getRawValue();
    this.owner.set(null);
    try {
      await this.contactsController.createContact(firstName.trim(), lastName.trim(), phone);
    } catch (error) {
      if (!(error instanceof ContactDuplicatedError)) throw error;
      this.owner.set(error.name || error.phone);
    }
  }

  protected cancel(): void {
    void this.contactsController.deleteContact('new_contact');
  }
}
