/*
 * Edits the reports rights of a role: access or none, which kind of reports, and whether export is
 * included. The two-way `value` holds the list of rights, and `choice` is the form state read from
 * it. Edits from the template end in `change`, which merges them into `choice` and writes the
 * resulting list to `value`. That write triggers `choice` again, which then finds its own list and
 * keeps its state.
 */
import { Component, computed, linkedSignal, model } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { deepEqual } from '@core/utils/object-utils.model';
import type { ReportsAccess } from '@data/roles/role.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { progressByReportAction } from '../permissions/permission-actions.model';
import {
  OPTION_NOT_ALLOWED,
  ReportsAccessLabels,
  RoleTooltipConstants,
} from '../permissions/permission-texts.model';
import {
  allowReports,
  listReportsRights,
  readReportsChoice,
  type ReportsChoice,
  reportsRights,
  toggleExport,
} from '../permissions/reports-choice.model';
import { RoleActionsSectionComponent } from '../permissions/role-actions-section.component';
import { type AccessChoice, AccessChoicesComponent } from './access-choices.component';
import { injectMayGrant } from './inject-may-grant';

@Component({
  selector: 'app-reports-editor-section',
  imports: [AccessChoicesComponent, MatCheckbox, RoleActionsSectionComponent, TooltipDirective],
  template: `
    <app-role-actions-section header="Reports" [tooltip]="help" [progress]="progress()">
      <app-access-choices
        label="Reports"
        [choices]="choices()"
        [chosen]="choice().action"
        [details]="details"
        (picked)="choose($event)"
      />
    </app-role-actions-section>
    <ng-template #details>
      <app-access-choices
        label="Report types"
        [disabled]="!hasAccess()"
        [choices]="kinds()"
        [chosen]="choice().kind"
        (picked)="change({ kind: $event })"
      />
      <hr />
      <span [appTooltip]="hasAccess() && !mayExport() ? notAllowed : null">
        <mat-checkbox
          [checked]="choice().hasExport"
          [disabled]="!hasAccess() || !mayExport()"
          (change)="change(toggleExport(choice()))"
          >{{ labels.export }}</mat-checkbox
        >
      </span>
    </ng-template>
  `,
  styles: `
    hr {
      align-self: stretch;
      margin: 0;
    }
  `,
})
export class ReportsEditorSectionComponent {
  readonly value = model.required<ReportsAccess[]>();

  private readonly mayGrant = injectMayGrant();
  protected readonly help = RoleTooltipConstants.REPORTS;
  protected readonly labels = ReportsAccessLabels;
  protected readonly notAllowed = OPTION_NOT_ALLOWED;
  /**
   * Exposed as a field because the template can call only members of the class.
   */
  protected readonly toggleExport = toggleExport;

  protected readonly choice = linkedSignal<ReportsAccess[], ReportsChoice>({
    source: this.value,
    // Compares lists of rights, not choices, because several choices can stand for one list. A
    // choice that already yields the incoming list is kept, so details that the list can't express
    // survive the round trip through `value`.
    computation: (rights, previous) =>
      previous && deepEqual(listReportsRights(previous.value), rights)
        ? previous.value
        : readReportsChoice(rights),
  });
  /**
   * While this is false, the report types and the export checkbox are disabled but still show the
   * values held in `choice`.
   */
  protected readonly hasAccess = computed(() => this.choice().action === 'view');
  /**
   * Counts from the saved list, not from `choice`, so details remembered while there is no access
   * don't add to the progress by themselves.
   */
  protected readonly progress = computed(() => progressByReportAction(this.value()));
  protected readonly mayExport = computed(() => this.mayGrant(reportsRights.export));
  /**
   * One grantable reports right is enough to allow "View & manage". For example, a user who may
   * grant only export can still select it.
   */
  protected readonly choices = computed((): AccessChoice<ReportsChoice['action']>[] => [
    {
      value: 'view',
      label: 'View & manage',
      allowed: Object.values(reportsRights).some((right) => this.mayGrant(right)),
    },
    { value: 'none', label: this.labels.none, allowed: true },
  ]);
  protected readonly kinds = computed((): AccessChoice<ReportsChoice['kind']>[] =>
    (['viewAll', 'viewBasic'] as const).map((value) => ({
      value,
      label: this.labels[value],
      allowed: this.mayGrant(reportsRights[value]),
    })),
  );

  /**
   * Choosing "none" changes the action alone, so the kind and the export flag stay in `choice`.
   * Choosing "view" goes through allowReports, which also receives mayGrant to take the user's own
   * rights into account.
   */
  protected choose(action: ReportsChoice['action']): void {
    this.change(action === 'view' ? allowReports(this.choice(), this.mayGrant) : { action });
  }

  /**
   * Fields missing from `changes` keep their values: { kind: 'viewBasic' } leaves the action and
   * the export flag alone. `choice` must be updated before `value`, since the new list is computed
   * from it.
   */
  protected change(changes: Partial<ReportsChoice>): void {
    this.choice.update((choice) => ({ ...choice, ...changes }));
    this.value.set(listReportsRights(this.choice()));
  }
}
