/*
 * Turns the saved rights of one area into a three-way choice with checkboxes, and turns the user's
 * edits back into rights. `choice` is derived from the `rights` input. A click goes through
 * chooseAction or toggleOption to `change`, which stores the new choice and emits the list to
 * save. When the parent passes that list back as `rights`, the editor recognises its own edit and
 * keeps the choice as it is.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { deepEqual } from '@core/utils/object-utils.model';
import type { BasicAccess } from '@data/roles/role.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  type AreaChoice,
  chooseAction,
  toSavedValues,
  type OptionArea,
  toChoice,
  toggleOption,
} from '../permissions/option-area.model';
import { OPTION_NOT_ALLOWED } from '../permissions/permission-texts.model';
import { type AccessChoice, AccessChoicesComponent } from './access-choices.component';
import { injectMayGrant } from './inject-may-grant';

/**
 * Lets the user choose between "View & manage", "Only view" and "No access", with a checkbox for
 * each right that "View & manage" can include.
 */
@Component({
  selector: 'app-option-actions-editor',
  imports: [AccessChoicesComponent, MatCheckbox, TooltipDirective],
  template: `
    <app-access-choices
      [label]="label()"
      [choices]="choices()"
      [chosen]="choice().action"
      [details]="boxes"
      (picked)="choose($event)"
    />
    <ng-template #boxes>
      @let isManaging = choice().action === 'edit';
      @for (option of options(); track option.value) {
        <span [appTooltip]="isManaging && !option.allowed ? notAllowed : null">
          <mat-checkbox
            [checked]="option.checked"
            [disabled]="!isManaging || !option.allowed"
            (change)="toggle(option.value)"
            >{{ option.description }}</mat-checkbox
          >
        </span>
      }
    </ng-template>
  `,
})
export class OptionActionsEditorComponent<Value extends string> {
  readonly label = input.required<string>();
  readonly area = input.required<OptionArea<Value>>();
  readonly rights = input.required<readonly Value[]>();
  readonly rightsChanged = output<Value[]>();

  private readonly mayGrant = injectMayGrant();
  protected readonly notAllowed = OPTION_NOT_ALLOWED;

  /**
   * The selected action and the checked options. The checkboxes keep their state while "Only view"
   * or "No access" is selected. They are reset only if the parent component changes `rights`.
   */
  protected readonly choice = linkedSignal<readonly Value[], AreaChoice<Value>>({
    source: this.rights,
    // Rights equal to what the previous choice would save are this editor's own edit coming back,
    // so the whole choice is kept, including checked options that the saved list may not show. Any
    // other list is read afresh by toChoice. Because area() is read here, a new area reruns the
    // comparison too.
    computation: (rights, previous) =>
      previous && deepEqual(toSavedValues(this.area(), previous.value), rights)
        ? previous.value
        : toChoice(this.area(), rights),
  });
  protected readonly options = computed(() =>
    this.area().options.map(({ value, label, requiredRights }) => ({
      value,
      description: label,
      checked: this.choice().checkedValues.has(value),
      allowed: this.mayGrant(...requiredRights),
    })),
  );
  /**
   * "View & manage" needs at least one option that the user may grant, so an area without options
   * never allows it. "No access" is allowed whatever the user may grant.
   */
  protected readonly choices = computed((): AccessChoice<BasicAccess>[] => [
    {
      value: 'edit',
      label: 'View & manage',
      allowed: this.options().some(({ allowed }) => allowed),
    },
    { value: 'view', label: 'Only view', allowed: this.mayGrant(this.area().viewRight) },
    { value: 'none', label: 'No access', allowed: true },
  ]);

  protected choose(action: BasicAccess): void {
    this.change(chooseAction(this.area(), this.choice(), action, this.mayGrant));
  }

  protected toggle(value: Value): void {
    this.change(toggleOption(this.area(), this.choice(), value, this.mayGrant));
  }

  /**
   * The choice has to be stored as well as emitted: the computation of `choice` compares incoming
   * rights with the stored value, and would otherwise rebuild the checkboxes from the emitted
   * list.
   */
  private change(choice: AreaChoice<Value>): void {
    this.choice.set(choice);
    this.rightsChanged.emit(toSavedValues(this.area(), choice));
  }
}
