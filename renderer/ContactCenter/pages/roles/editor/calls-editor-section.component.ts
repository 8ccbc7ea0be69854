/*
 * Edits the calls part of a role as one value made of scope, numbers and media. The value is a
 * two-way model that the parent shares. The radio buttons, the media toggle and the number
 * selector each send only their own field to one method, which merges it and brings all three
 * fields in line. The options that can be picked depend on the signed-in user's own rights.
 */
import { Component, computed, model } from '@angular/core';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { BusinessNumbersSelectorComponent } from '@data/business-numbers/business-numbers-selector.component';
import type { CallsScope } from '@data/roles/role.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  CallsScopeLabels,
  OPTION_NOT_ALLOWED,
  RoleTooltipConstants,
} from '../permissions/permission-texts.model';
import { RoleActionsSectionComponent } from '../permissions/role-actions-section.component';
import type { CallsEditorValue } from '../permissions/role-form.model';
import { type AccessChoice, AccessChoicesComponent } from './access-choices.component';
import { injectMayGrant } from './inject-may-grant';

const mediaTooltip =
  'When disabled, users won’t be able to play or download media files like call recordings or voicemails, except personal voicemails';

/** Lets the user choose which calls a role can see, and whether the role can play recordings. */
@Component({
  selector: 'app-calls-editor-section',
  imports: [
    AccessChoicesComponent,
    BusinessNumbersSelectorComponent,
    MatSlideToggle,
    RoleActionsSectionComponent,
    TooltipDirective,
  ],
  template: `
    <app-role-actions-section
      header="Scope"
      viewMode="wrapped"
      [showProgress]="false"
      [tooltip]="help"
    >
      <app-access-choices
        label="Scope"
        [choices]="choices()"
        [chosen]="value().scope"
        (picked)="change({ scope: $event })"
      />
      <hr />
      <span class="media" [appTooltip]="mediaTooltip()">
        <mat-slide-toggle
          [checked]="hasMedia()"
          [disabled]="!mayGrantMedia()"
          (change)="change({ media: [$event.checked ? 'viewAll' : 'viewPersonal'] })"
          >Access to media files</mat-slide-toggle
        >
      </span>
    </app-role-actions-section>
    @if (value().scope === 'specificNumbers') {
      <app-business-numbers-selector
        animate.enter="fade-in"
        animate.leave="fade-out"
        viewMode="wrapped"
        tooltip="Select the business numbers for which the user will have access to calls, recordings, and associated analytics"
        [selectedIds]="value().numbers"
        (changed)="change({ numbers: $event })"
      />
    }
  `,
  styleUrl: './calls-editor-section.component.scss',
})
export class CallsEditorSectionComponent {
  readonly value = model.required<CallsEditorValue>();

  private readonly mayGrant = injectMayGrant();
  protected readonly help = RoleTooltipConstants.SCOPE;
  /**
   * Having "viewAll" anywhere in the list turns the toggle on; an empty list or "viewPersonal"
   * alone leaves it off.
   */
  protected readonly hasMedia = computed(() => this.value().media.includes('viewAll'));
  /**
   * The argument is one pair of action and scope, not two rights: the action "full" in the scope
   * "media".
   */
  protected readonly mayGrantMedia = computed(() => this.mayGrant(['full', 'media']));
  protected readonly mediaTooltip = computed(() =>
    this.mayGrantMedia() ? mediaTooltip : OPTION_NOT_ALLOWED,
  );
  /** The choices, from the broadest to the narrowest. Each choice includes all choices after it. */
  protected readonly choices = computed((): AccessChoice<CallsScope>[] => {
    // The suffix is appended to the base scope, so an empty string checks "journal:calls" itself
    // and ":personal" checks "journal:calls:personal".
    const maySee = (scope: string) => this.mayGrant(['full', `journal:calls${scope}`]);
    const byNumbers = maySee(':specificnumbers');
    // Permission carries over to narrower choices. A user who passes only the check for specific
    // numbers may also grant the workgroup and personal scopes, but not "all".
    const byGroup = byNumbers || maySee(':callinggroup');
    return [
      { value: 'all', label: CallsScopeLabels.all, allowed: maySee('') },
      {
        value: 'specificNumbers',
        label: CallsScopeLabels.specificNumbers,
        note: '+ Workgroup + Personal',
        allowed: byNumbers,
      },
      {
        value: 'callingGroup',
        label: CallsScopeLabels.callingGroup,
        note: '+ Personal',
        allowed: byGroup,
      },
      {
        value: 'personal',
        label: CallsScopeLabels.personal,
        allowed: byGroup || maySee(':personal'),
      },
    ];
  });

  protected change(changes: Partial<CallsEditorValue>): void {
    this.value.update((oldValue) => {
      // Fields absent from the changes keep their old values. Numbers survive only under the scope
      // "specificNumbers": changing from there to "personal" empties them, and changing back
      // starts with no selection. Media is always rebuilt as a single entry, so an empty list
      // becomes viewPersonal, and a list with both rights becomes viewAll.
      const { scope, numbers, media } = { ...oldValue, ...changes };
      const hasAllMedia = media.includes('viewAll');
      return {
        scope,
        numbers: scope === 'specificNumbers' ? numbers : [],
        media: [hasAllMedia ? 'viewAll' : 'viewPersonal'],
      };
    });
  }
}
