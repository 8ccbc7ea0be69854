/*
 * Renders the read-only sections of a role, one component per area of permissions. Each section
 * takes raw access lists as inputs and derives its display values in computed signals, so a new
 * input value refreshes them. The permission functions reduce a list to one resulting action and
 * to a progress value, and the text records turn actions and options into labels. The shared
 * section component then draws the frame, and one or more options lists inside it show the labels.
 * No section keeps state of its own or emits anything.
 */
import { Component, computed, input } from '@angular/core';
import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  InteractionsAccess,
  ReportsAccess,
  Role,
  SupervisorAccess,
} from '@data/roles/role.model';
import * as PermissionActions from '../permissions/permission-actions.model';
import * as PermissionTexts from '../permissions/permission-texts.model';
import { RoleActionsSectionComponent } from '../permissions/role-actions-section.component';
import { OptionsListViewComponent } from './options-list-view.component';

/**
 * One array serves all the sections because their templates use the same two components. Whatever
 * is added here becomes available in each of those templates.
 */
const imports = [OptionsListViewComponent, RoleActionsSectionComponent];
/**
 * Templates can read only members of their class, so the sections that need these texts expose
 * this constant through a `help` field.
 */
const help = PermissionTexts.RoleTooltipConstants;

/** Returns the labels of the options that the role has, in the order of `options`. */
const listLabels = <Value extends string>(
  options: readonly Value[],
  rights: readonly string[],
  labels: Readonly<Record<Value, string>>,
): string[] => options.filter((option) => rights.includes(option)).map((option) => labels[option]);

/**
 * Reduces the rights to a single action before looking up its label, so a list with several rights
 * still gives one text. How an empty list is labelled depends on `resultingBasicAction`.
 */
const toBasicLabel = (rights: readonly BasicAccess[]): string =>
  PermissionTexts.BasicAccessLabels[PermissionActions.resultingBasicAction(rights)];

@Component({
  selector: 'app-communication-history-section',
  imports,
  template: `
    <app-role-actions-section
      header="Communication history"
      viewMode="wrapped"
      [showProgress]="false"
      [tooltip]="help.COMM_HISTORY"
    >
      <app-options-list-view [action]="action()" />
    </app-role-actions-section>
  `,
})
export class CommunicationHistorySectionComponent {
  readonly actions = input.required<InteractionsAccess[]>();

  protected readonly help = help;
  /**
   * The resulting action is the key into the label record, so each action that the function can
   * return needs a label there. The other sections build their main label in the same two steps,
   * with the function and record of their own area.
   */
  protected readonly action = computed(
    () =>
      PermissionTexts.InteractionsAccessLabels[
        PermissionActions.resultingInteractionsAction(this.actions())
      ],
  );
}

@Component({
  selector: 'app-supervisor-section',
  imports,
  template: `
    <app-role-actions-section
      header="Supervisor workspace"
      [tooltip]="help.SUPERVISOR"
      [progress]="progress()"
    >
      <app-options-list-view [action]="action()" />
    </app-role-actions-section>
  `,
})
export class SupervisorSectionComponent {
  readonly actions = input.required<SupervisorAccess[]>();

  protected readonly help = help;
  /**
   * Calculated from the raw list and not from the label below, so changing a label text can't
   * affect the progress.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressBySupervisorAction(this.actions()),
  );
  protected readonly action = computed(
    () =>
      PermissionTexts.SupervisorAccessLabels[
        PermissionActions.resultingSupervisorAction(this.actions())
      ],
  );
}

@Component({
  selector: 'app-reports-section',
  imports,
  template: `
    <app-role-actions-section header="Reports" [tooltip]="help.REPORTS" [progress]="progress()">
      <app-options-list-view [action]="action()" [bottomOptions]="extras()" />
    </app-role-actions-section>
  `,
})
export class ReportsSectionComponent {
  readonly actions = input.required<ReportsAccess[]>();

  protected readonly help = help;
  protected readonly progress = computed(() =>
    PermissionActions.progressByReportAction(this.actions()),
  );
  protected readonly action = computed(
    () =>
      PermissionTexts.ReportsAccessLabels[PermissionActions.resultingReportAction(this.actions())],
  );
  /**
   * Rights that are granted in addition to the main action, shown below it. Only members of
   * `ReportsExtraOptions` get through: with the options [a, b] and the rights [b, c], the result
   * is just the label of b. If none match, the list is empty.
   */
  protected readonly extras = computed(() =>
    listLabels(
      PermissionTexts.ReportsExtraOptions,
      this.actions(),
      PermissionTexts.ReportsAccessLabels,
    ),
  );
}

@Component({
  selector: 'app-autodialer-section',
  imports,
  template: `
    <app-role-actions-section header="Auto dialer" [progress]="progress()">
      <app-options-list-view
        header="Campaigns"
        [tooltip]="help.CAMPAIGNS"
        [action]="toBasicLabel(campaigns())"
      />
      <app-options-list-view
        header="Lists"
        [tooltip]="help.LISTS"
        [action]="toBasicLabel(lists())"
      />
    </app-role-actions-section>
  `,
})
export class AutodialerSectionComponent {
  readonly campaigns = input.required<BasicAccess[]>();
  readonly lists = input.required<BasicAccess[]>();

  protected readonly help = help;
  /**
   * Exposes the function of the module to the template, which calls it once for each of the two
   * lists.
   */
  protected readonly toBasicLabel = toBasicLabel;
  /**
   * Each list is first reduced to its resulting action, so `progressByBasicActions` receives
   * exactly two values, one for campaigns and one for lists. Joining the raw lists instead would
   * let the number of rights in one of them change the input.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressByBasicActions(
      [this.campaigns(), this.lists()].map(PermissionActions.resultingBasicAction),
    ),
  );
}

@Component({
  selector: 'app-basic-actions-section',
  imports,
  template: `
    <app-role-actions-section [header]="header()" [tooltip]="tooltip()" [progress]="progress()">
      <app-options-list-view [action]="toBasicLabel(actions())" />
    </app-role-actions-section>
  `,
})
export class BasicActionsSectionComponent {
  readonly header = input.required<string>();
  /**
   * Comes from the parent, unlike in the other sections, because this component isn't tied to one
   * area and can't choose the text itself.
   */
  readonly tooltip = input.required<string>();
  readonly actions = input.required<BasicAccess[]>();

  protected readonly toBasicLabel = toBasicLabel;
  /**
   * With only one area to measure, the raw rights go in directly, without the reduction that the
   * auto dialer section does first.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressByBasicActions(this.actions()),
  );
}

@Component({
  selector: 'app-numbers-section',
  imports,
  template: `
    <app-role-actions-section header="Numbers" [tooltip]="help.NUMBERS" [progress]="progress()">
      <app-options-list-view [action]="action()" [mainCheckboxes]="checked()" />
    </app-role-actions-section>
  `,
})
export class NumbersSectionComponent {
  readonly actions = input.required<BusinessNumbersAccess[]>();

  protected readonly help = help;
  protected readonly progress = computed(() =>
    PermissionActions.progressByNumberAction(this.actions()),
  );
  /**
   * Numbers have access values of their own, so a dedicated function maps them to a basic action,
   * and the label comes from the basic record.
   */
  protected readonly action = computed(
    () =>
      PermissionTexts.BasicAccessLabels[
        PermissionActions.resultingBasicActionForNumbers(this.actions())
      ],
  );
  /**
   * Takes its labels from the record for numbers, not from the basic one used for `action`,
   * because the options are specific rights. Their order is that of `NumbersEditOptions`, whatever
   * the order of the role's rights.
   */
  protected readonly checked = computed(() =>
    listLabels(
      PermissionTexts.NumbersEditOptions,
      this.actions(),
      PermissionTexts.BusinessNumbersAccessLabels,
    ),
  );
}

@Component({
  selector: 'app-team-section',
  imports,
  template: `
    <app-role-actions-section header="Team" [progress]="progress()">
      <app-options-list-view
        header="Members"
        [tooltip]="help.MEMBERS"
        [action]="membersAction()"
        [mainCheckboxes]="operations()"
      />
      <app-options-list-view
        header="Workgroup"
        [tooltip]="help.WORKGROUP"
        [action]="toBasicLabel(groups())"
      />
      <app-options-list-view
        header="Roles"
        [tooltip]="help.ROLES"
        [action]="toBasicLabel(roles())"
      />
      <app-options-list-view
        header="Statuses"
        [tooltip]="help.STATUSES"
        [action]="toBasicLabel(statuses())"
      />
    </app-role-actions-section>
  `,
})
export class TeamSectionComponent {
  /**
   * An object and not a plain list like the other inputs: `operations` holds what the role may do
   * with users, and `forRoles` the kinds of users it may do it with.
   */
  readonly userAccess = input.required<Role['users']>();
  readonly groups = input.required<BasicAccess[]>();
  readonly roles = input.required<BasicAccess[]>();
  readonly statuses = input.required<BasicAccess[]>();

  protected readonly help = help;
  protected readonly toBasicLabel = toBasicLabel;
  /**
   * One value for the whole section, calculated from all four areas. A change to any of the inputs
   * therefore recalculates it.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressOfTeam({
      users: this.userAccess(),
      groups: this.groups(),
      roles: this.roles(),
      statuses: this.statuses(),
    }),
  );
  /**
   * Adds the kind of the managed users to the label if the action is 'edit' and exactly one kind
   * is listed. For example, 'edit' with `forRoles` ['agent'] gives the edit label followed by
   * "agents", while ['agent', 'manager'] gives the edit label alone. A single kind without an
   * entry in `kindNames` also leaves the label unchanged, so a custom role never shows up as
   * "undefined".
   */
  protected readonly membersAction = computed(() => {
    const { operations, forRoles } = this.userAccess();
    const action = PermissionActions.resultingBasicActionForUsers(operations);
    const label = PermissionTexts.BasicAccessLabels[action];
    const managesOneKind = action === 'edit' && forRoles.length === 1;
    const managedKind = managesOneKind ? kindNames[forRoles[0] ?? ''] : undefined;
    return managedKind ? `${label} ${managedKind}` : label;
  });
  protected readonly operations = computed(() =>
    listLabels(
      PermissionTexts.UserEditOperations,
      this.userAccess().operations,
      PermissionTexts.UserOperationLabels,
    ),
  );
}
/**
 * The partial record makes a lookup return `undefined` in the types too, which forces the caller
 * to handle unknown kinds. The constant may stand below the class because it is read only when
 * `membersAction` is evaluated, after the module has loaded.
 */
const kindNames: Partial<Record<string, string>> = {
  admin: 'admins',
  manager: 'managers',
  agent: 'agents',
};

@Component({
  selector: 'app-integrations-section',
  imports,
  template: `
    <app-role-actions-section header="Integrations" [progress]="progress()">
      <app-options-list-view
        header="API"
        [tooltip]="help.API"
        [action]="apiAction()"
        [mainCheckboxes]="checked()"
      />
      <app-options-list-view header="CRM" [tooltip]="help.CRM" [action]="toBasicLabel(crm())" />
    </app-role-actions-section>
  `,
})
export class IntegrationsSectionComponent {
  readonly api = input.required<ApiIntegrationAccess[]>();
  readonly crm = input.required<BasicAccess[]>();

  protected readonly help = help;
  protected readonly toBasicLabel = toBasicLabel;
  /**
   * Both raw lists go in together, because the progress in the header covers API and CRM as a
   * whole.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressOfIntegrations({ api: this.api(), crm: this.crm() }),
  );
  protected readonly apiAction = computed(
    () =>
      PermissionTexts.BasicAccessLabels[PermissionActions.resultingBasicActionForApi(this.api())],
  );
  /**
   * Lists the specific API rights next to the main action. A right that is missing from
   * `ApiEditOptions` gets no checkbox here, though it may still influence `apiAction` and the
   * progress.
   */
  protected readonly checked = computed(() =>
    listLabels(
      PermissionTexts.ApiEditOptions,
      this.api(),
      PermissionTexts.ApiIntegrationAccessLabels,
    ),
  );
}

@Component({
  selector: 'app-account-section',
  imports,
  template: `
    <app-role-actions-section header="Account" [tooltip]="help.ACCOUNT" [progress]="progress()">
      <app-options-list-view [action]="action()" [mainCheckboxes]="checked()" />
    </app-role-actions-section>
  `,
})
export class AccountSectionComponent {
  readonly actions = input.required<AccountAccess[]>();

  protected readonly help = help;
  protected readonly progress = computed(() =>
    PermissionActions.progressByAccountActions(this.actions()),
  );
  protected readonly action = computed(
    () =>
      PermissionTexts.BasicAccessLabels[
        PermissionActions.resultingBasicActionForAccount(this.actions())
      ],
  );
  /**
   * Filters the same list that `action` summarizes, so the checkboxes and the main label always
   * describe the same rights.
   */
  protected readonly checked = computed(() =>
    listLabels(
      PermissionTexts.AccountEditOptions,
      this.actions(),
      PermissionTexts.AccountAccessLabels,
    ),
  );
}
