/*
 * Loads the access settings of the selected members when the menu opens, offers the numbers they
 * have, and removes the ones that the user unticks. Data flows from `menuOpened$` through
 * `associations` to `options` and `state`, which the dropdown displays. Applying hands the
 * unticked numbers to `BatchNumbersService`.
 */
import { booleanAttribute, Component, computed, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SingleRun } from '@core/utils/task-queues.model';
import type { AccessEditorState } from '@data/business-numbers/access-editor/access-editor.component';
import { createAccessOptions } from '@data/business-numbers/access-editor/create-access-options';
import {
  createTickedOption,
  listUnticked,
  toAccessSettingsUpdate,
} from '@data/business-numbers/access-editor/number-access.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { UserAccess } from '@data/user-details/user-details.model';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { catchError, EMPTY, from, type Observable, startWith, Subject, switchMap } from 'rxjs';
import { IconMinusComponent } from '../icons/members-icons.component';
import { BatchNumbersService } from './batch-numbers.service';
import { NumbersDropdownComponent } from './numbers-dropdown.component';

/** The "Unassign BN" button. Its menu removes business numbers from the selected members. */
@Component({
  selector: 'app-unassign-numbers-dropdown',
  imports: [IconMinusComponent, NumbersDropdownComponent],
  template: `
    <app-numbers-dropdown
      buttonTestId="unassign-button"
      [disabled]="disabled()"
      [tooltip]="tooltipText() || 'Unassign business numbers'"
      [options]="options()"
      [state]="state()"
      (opened)="menuOpened$.next()"
      (applied)="apply()"
    >
      <app-icon-minus class="icon--16px" />
      Unassign BN
    </app-numbers-dropdown>
  `,
})
export class UnassignNumbersDropdownComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltipText = input('');

  private readonly batchNumbersService = inject(BatchNumbersService);
  private readonly userDetailsService = inject(UserDetailsService);
  private readonly dropdown = viewChild.required(NumbersDropdownComponent);

  private readonly sending = new SingleRun();
  /**
   * `toSignal` subscribes while the component is being created, before the menu can be opened, so
   * a plain subject misses no opening.
   */
  protected readonly menuOpened$ = new Subject<void>();
  /** The selected members' business numbers, or null while they are loading. */
  private readonly associations = toSignal(
    this.menuOpened$.pipe(
      // The user may reopen the menu for other members before the first response has arrived.
      switchMap(() => this.loadAssociations()),
    ),
    { initialValue: null },
  );
  /**
   * Offers the numbers that at least one selected member has. If one member has number 1 for calls
   * and another has number 2 for messages, both are listed, already ticked.
   */
  protected readonly options = createAccessOptions(
    toSignal(inject(BusinessNumbersQuery).withLoading.selectBusinessNumbers()),
    this.associations,
    (numbers) => {
      const settings = this.associations()?.map(({ access_settings: access }) =>
        toAccessSettingsUpdate(access),
      );
      // Null means that nothing has loaded yet. An empty list would instead mean that the members
      // have no numbers.
      if (!settings) return null;
      const assignedNumbers = new Set(
        settings.flatMap(({ calls, messages }) => [...calls, ...messages]),
      );
      // One member with access to all numbers is enough to list every number, whatever the others
      // have.
      const hasAll = settings.some(({ all }) => all);
      return numbers
        .filter(({ number }) => hasAll || assignedNumbers.has(number))
        .map(createTickedOption);
    },
  );
  protected readonly state = computed((): AccessEditorState => {
    const options = this.options();
    // This must come before the length check, because the options may be null.
    if (!options || this.sending.isRunning()) return 'loading';
    if (options.length === 0) return 'no-phones';
    // A single number with calls or messages available is enough to show the normal editor.
    const isManageable = options.some(
      (option) => option.outgoing_calls_available || option.messages_available,
    );
    return isManageable ? 'default' : 'no-access';
  });

  protected async apply(): Promise<void> {
    // The options start ticked, so the unticked ones are those to remove. With 1, 2 and 3 listed
    // and 2 unticked, 2 is sent.
    const untickedNumbers = { all: false, ...listUnticked(this.options() ?? []) };
    await this.sending.run(async () => {
      const areRemoved = await this.batchNumbersService.changeNumbers(untickedNumbers, 'unassign');
      // If the removal isn't confirmed, the menu stays open for another try.
      if (areRemoved) this.dropdown().closeMenu();
    });
  }

  /**
   * Starts with null so that reopening the menu shows loading instead of the previous members'
   * numbers. Errors are caught inside this inner stream, because an error reaching the outer one
   * would end it, and later openings would load nothing.
   */
  private loadAssociations(): Observable<UserAccess[] | null> {
    return from(this.batchNumbersService.listSelectedGuids()).pipe(
      switchMap((guids) => this.userDetailsService.loadAssociations(guids)),
      catchError(() => {
        this.dropdown().closeMenu(); // `UserDetailsService` has already shown the error
        return EMPTY;
      }),
      startWith(null),
    );
  }
}
