/*
 * Connects the bulk invitation form to the user store and to the opener's `send` callback. A
 * submitted value goes to `send`, then the overlay closes, so the dialog never shows the result of
 * the request.
 */
import type { OverlayRef } from '@angular/cdk/overlay';
import { Component, inject, input } from '@angular/core';
import { UsersQuery } from '@data/users/users.query';
import { firstValueFrom } from 'rxjs';
import { BulkInviteViewComponent } from './bulk-invite-view.component';
import type { BulkInviteValue } from './bulk-invite.model';

@Component({
  selector: 'app-bulk-invite',
  imports: [BulkInviteViewComponent],
  template: `
    <app-bulk-invite-view
      [initialValue]="initialValue()"
      [isUserExists]="isUserExists"
      (invite)="invite($event)"
      (closed)="close()"
    />
  `,
})
export class BulkInviteComponent {
  readonly overlayRef = input.required<OverlayRef>();
  readonly initialValue = input<BulkInviteValue | null>(null);
  readonly send = input.required<(value: BulkInviteValue) => void>();

  private readonly usersQuery = inject(UsersQuery);

  /**
   * An arrow function keeps `this` when the view calls it. It takes one answer from the store and
   * stops listening.
   */
  protected readonly isUserExists = async (email: string): Promise<boolean> =>
    !!(await firstValueFrom(this.usersQuery.selectByEmail(email)));

  protected invite(value: BulkInviteValue): void {
    // `send` returns nothing to wait for, so the dialog closes at once.
    this.send()(value);
    this.close();
  }

  protected close(): void {
    this.overlayRef().dispose();
  }
}
