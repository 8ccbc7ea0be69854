/*
 * Provides the sections of the role editor as separate components with a common data flow. Each
 * holds its part of the form as a required two-way model, passes the current rights down to a
 * choice or option editor, and replaces the model's value when that editor reports a change.
 * Values are replaced rather than mutated, since the signals derived from them, such as the
 * progress in the section header, only update when a new value is set.
 */
import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import type {
  AccountAccess,
  BasicAccess,
  BusinessNumbersAccess,
  InteractionsAccess,
  SupervisorAccess,
} from '@data/roles/role.model';
import { accountArea, apiArea, numbersArea } from '../permissions/option-area.model';
import * as PermissionActions from '../permissions/permission-actions.model';
import {
  InteractionsAccessLabels,
  RoleTooltipConstants,
  SupervisorAccessLabels,
} from '../permissions/permission-texts.model';
import { RoleActionsSectionComponent } from '../permissions/role-actions-section.component';
import type {
  AutodialerEditorValue,
  IntegrationsEditorValue,
  TeamEditorValue,
} from '../permissions/role-form.model';
import { SectionHeadingComponent } from '../permissions/section-heading.component';
import { type AccessChoice, AccessChoicesComponent } from './access-choices.component';
import { BasicActionsEditorComponent } from './basic-actions-editor.component';
import { injectMayGrant } from './inject-may-grant';
import { MembersAccessEditorComponent } from './members-access-editor.component';
import { OptionActionsEditorComponent } from './option-actions-editor.component';

// When the user edits a section, saving replaces all rights of that section. Rights that this page
// can't show are then lost. Sections without changes keep all their rights.

const help = RoleTooltipConstants;

/**
 * The model is a list of rights, but radio buttons need a single value. The list is therefore
 * reduced to one right for display, and a pick writes back a list with just that right, such as
 * ["viewAll"].
 */
@Component({
  selector: 'app-communication-history-editor-section',
  imports: [AccessChoicesComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section
      header="Communication history"
      [showProgress]="false"
      [tooltip]="help.COMM_HISTORY"
    >
      <app-access-choices
        label="Communication history"
        [choices]="choices()"
        [chosen]="chosen()"
        (picked)="value.set([$event])"
      />
    </app-role-actions-section>
  `,
})
export class CommunicationHistoryEditorSectionComponent {
  readonly value = model.required<InteractionsAccess[]>();

  private readonly mayGrant = injectMayGrant();
  /**
   * Templates can only read members of their component, so the constant is exposed as a field. The
   * same goes for the area constants in later sections.
   */
  protected readonly help = help;
  /**
   * Derived for display only. The model stays as it was until the user picks something, even if it
   * holds more than one right.
   */
  protected readonly chosen = computed(() =>
    PermissionActions.resultingInteractionsAction(this.value()),
  );
  /**
   * Granting "viewAll" takes the action "full" on the contact interactions, while "viewPersonal"
   * is open to everyone who can use the editor.
   */
  protected readonly choices = computed((): AccessChoice<InteractionsAccess>[] => [
    {
      value: 'viewAll',
      label: InteractionsAccessLabels.viewAll,
      allowed: this.mayGrant(['full', 'contact:interactions']),
    },
    { value: 'viewPersonal', label: InteractionsAccessLabels.viewPersonal, allowed: true },
  ]);
}

/**
 * Offers full access or none, with the same conversion between a list and a single choice as in
 * the communication history.
 */
@Component({
  selector: 'app-supervisor-editor-section',
  imports: [AccessChoicesComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section
      header="Supervisor workspace"
      [tooltip]="help.SUPERVISOR"
      [progress]="progress()"
    >
      <app-access-choices
        label="Supervisor workspace"
        [choices]="choices()"
        [chosen]="chosen()"
        (picked)="value.set([$event])"
      />
    </app-role-actions-section>
  `,
})
export class SupervisorEditorSectionComponent {
  readonly value = model.required<SupervisorAccess[]>();

  private readonly mayGrant = injectMayGrant();
  protected readonly help = help;
  protected readonly chosen = computed(() =>
    PermissionActions.resultingSupervisorAction(this.value()),
  );
  /**
   * Uses the reduced choice instead of the raw list, so the progress always matches the selected
   * radio button. The function expects a list, hence the brackets.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressBySupervisorAction([this.chosen()]),
  );
  /**
   * Since "none" is always allowed, a user without the supervisor right can take the access away
   * from a role, but can't select "full" again afterwards.
   */
  protected readonly choices = computed((): AccessChoice<SupervisorAccess>[] => [
    {
      value: 'full',
      label: SupervisorAccessLabels.full,
      allowed: this.mayGrant(['full', 'contactcenter:supervisor']),
    },
    { value: 'none', label: SupervisorAccessLabels.none, allowed: true },
  ]);
}

/**
 * Both editors write to the same model, and set replaces the whole object. Each handler must
 * therefore copy the field it doesn't change: a new campaign right is stored together with the
 * current lists. A further field in the value would have to be added to both handlers.
 */
@Component({
  selector: 'app-autodialer-editor-section',
  imports: [BasicActionsEditorComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section header="Auto dialer" [progress]="progress()">
      <app-basic-actions-editor
        header="Campaigns"
        targetScope="autodialer:campaigns"
        allowNoAccess
        [tooltip]="help.CAMPAIGNS"
        [actions]="value().campaigns"
        (actionChanged)="value.set({ campaigns: $event, lists: value().lists })"
      />
      <app-basic-actions-editor
        header="Lists"
        targetScope="autodialer:lists"
        allowNoAccess
        [tooltip]="help.LISTS"
        [actions]="value().lists"
        (actionChanged)="value.set({ campaigns: value().campaigns, lists: $event })"
      />
    </app-role-actions-section>
  `,
})
export class AutodialerEditorSectionComponent {
  readonly value = model.required<AutodialerEditorValue>();

  protected readonly help = help;
  /**
   * Campaigns and lists count together: ["edit"] and ["view"] are joined to ["edit", "view"] and
   * give one progress for the section.
   */
  protected readonly progress = computed(() => {
    const { campaigns, lists } = this.value();
    return PermissionActions.progressByBasicActions([...campaigns, ...lists]);
  });
}

/**
 * A reusable section for areas with a single list of basic rights. The header doubles as the
 * accessible name of the choices, because the inner editor gets no heading of its own here.
 */
@Component({
  selector: 'app-basic-actions-editor-section',
  imports: [BasicActionsEditorComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section [header]="header()" [tooltip]="tooltip()" [progress]="progress()">
      <app-basic-actions-editor
        [label]="header()"
        [targetScope]="targetScope()"
        [allowNoAccess]="allowNoAccess()"
        [actions]="value()"
        (actionChanged)="value.set($event)"
      />
    </app-role-actions-section>
  `,
})
export class BasicActionsEditorSectionComponent {
  readonly header = input.required<string>();
  readonly tooltip = input.required<string>();
  /**
   * Required here although the inner editor can do without it: with no scope, that editor would
   * let the user grant every choice.
   */
  readonly targetScope = input.required<string>();
  readonly allowNoAccess = input(false, { transform: booleanAttribute });
  readonly value = model.required<BasicAccess[]>();

  protected readonly progress = computed(() =>
    PermissionActions.progressByBasicActions(this.value()),
  );
}

/**
 * The value is a flat list of rights, so the list that the option editor reports can be stored as
 * it is. The area tells that editor which group of rights it deals with.
 */
@Component({
  selector: 'app-numbers-editor-section',
  imports: [OptionActionsEditorComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section header="Numbers" [tooltip]="help.NUMBERS" [progress]="progress()">
      <app-option-actions-editor
        label="Numbers"
        [area]="area"
        [rights]="value()"
        (rightsChanged)="value.set($event)"
      />
    </app-role-actions-section>
  `,
})
export class NumbersEditorSectionComponent {
  readonly value = model.required<BusinessNumbersAccess[]>();

  protected readonly help = help;
  protected readonly area = numbersArea;
  protected readonly progress = computed(() =>
    PermissionActions.progressByNumberAction(this.value()),
  );
}

/**
 * Four editors share one value, and each reports only its own field. Workgroups are the one basic
 * editor here without "No access", as allowNoAccess isn't set for them.
 */
@Component({
  selector: 'app-team-editor-section',
  imports: [BasicActionsEditorComponent, MembersAccessEditorComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section header="Team" [progress]="progress()">
      <app-members-access-editor
        [users]="value().users"
        (actionChange)="change({ users: $event })"
      />
      <app-basic-actions-editor
        header="Workgroup"
        targetScope="group"
        [tooltip]="help.WORKGROUP"
        [actions]="value().groups"
        (actionChanged)="change({ groups: $event })"
      />
      <app-basic-actions-editor
        header="Roles"
        targetScope="roles"
        allowNoAccess
        [tooltip]="help.ROLES"
        [actions]="value().roles"
        (actionChanged)="change({ roles: $event })"
      />
      <app-basic-actions-editor
        header="Statuses"
        targetScope="statuses"
        allowNoAccess
        [tooltip]="help.STATUSES"
        [actions]="value().statuses"
        (actionChanged)="change({ statuses: $event })"
      />
    </app-role-actions-section>
  `,
})
export class TeamEditorSectionComponent {
  readonly value = model.required<TeamEditorValue>();

  protected readonly help = help;
  protected readonly progress = computed(() => PermissionActions.progressOfTeam(this.value()));

  /**
   * Merges into the value at the time of the event, so the other fields survive: a change of
   * groups from ["view"] to ["edit"] leaves users, roles and statuses alone. The spread also
   * creates a new object, without which the model would not notify its readers.
   */
  protected change(changes: Partial<TeamEditorValue>): void {
    this.value.update((value) => ({ ...value, ...changes }));
  }
}

/**
 * Combines two kinds of editor: API rights are individual options, while CRM access is a basic
 * choice. The API part needs a separate heading, since its label is passed only to the option
 * editor. As set replaces the whole value, each handler has to carry the other field along.
 */
@Component({
  selector: 'app-integrations-editor-section',
  imports: [
    BasicActionsEditorComponent,
    OptionActionsEditorComponent,
    RoleActionsSectionComponent,
    SectionHeadingComponent,
  ],
  template: `
    <app-role-actions-section header="Integrations" [progress]="progress()">
      <div class="api">
        <app-section-heading text="API" [tooltip]="help.API" />
        <app-option-actions-editor
          label="API"
          [area]="area"
          [rights]="value().api"
          (rightsChanged)="value.set({ api: $event, crm: value().crm })"
        />
      </div>
      <app-basic-actions-editor
        header="CRM"
        targetScope="integrations:crm"
        allowNoAccess
        [tooltip]="help.CRM"
        [actions]="value().crm"
        (actionChanged)="value.set({ api: value().api, crm: $event })"
      />
    </app-role-actions-section>
  `,
  styles: `
    .api {
      display: grid;
      align-content: start;
      gap: var(--space-s);
    }
  `,
})
export class IntegrationsEditorSectionComponent {
  readonly value = model.required<IntegrationsEditorValue>();

  protected readonly help = help;
  protected readonly area = apiArea;
  protected readonly progress = computed(() =>
    PermissionActions.progressOfIntegrations(this.value()),
  );
}

/**
 * Works like the numbers section, with a flat list that goes to the option editor and comes back
 * as a complete replacement, but with the account area and its own progress calculation.
 */
@Component({
  selector: 'app-account-editor-section',
  imports: [OptionActionsEditorComponent, RoleActionsSectionComponent],
  template: `
    <app-role-actions-section header="Account" [tooltip]="help.ACCOUNT" [progress]="progress()">
      <app-option-actions-editor
        label="Account"
        [area]="area"
        [rights]="value()"
        (rightsChanged)="value.set($event)"
      />
    </app-role-actions-section>
  `,
})
export class AccountEditorSectionComponent {
  readonly value = model.required<AccountAccess[]>();

  protected readonly help = help;
  protected readonly area = accountArea;
  /**
   * Recalculated from the complete list on each change, so the header follows the options without
   * any event of its own.
   */
  protected readonly progress = computed(() =>
    PermissionActions.progressByAccountActions(this.value()),
  );
}
