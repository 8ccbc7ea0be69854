/*
 * Shows a workgroup value in one of three ways, depending on whether its guid is among the
 * available workgroups. If it is, the cell shows the name and a menu with the members, and opening
 * the menu sends an analytics event. Otherwise it shows the name stored in the value if
 * `showsFormer` is set, or else an empty mark. The inputs are signals, so a cell changes from a
 * fallback to the menu when the workgroups arrive.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { UserIconComponent } from '@data/people/user-icon.component';
import type { WorkgroupValue } from '@data/reports/log-cells.model';
import type { UsersGroup } from '@data/users-groups/users-group.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { CellMenuComponent } from './cell-menu.component';
import { EmptyMarkComponent } from './empty-mark.component';
import { ReportActions } from './report-actions.service';

/** Shows the current name of a workgroup, and opens the list of its members. */
@Component({
  selector: 'app-workgroup',
  imports: [CellMenuComponent, CutTextDirective, EmptyMarkComponent, UserIconComponent],
  template: `
    @if (current(); as group) {
      <app-cell-menu [details]="details" (opened)="actions.send('ViewWorkgroup')">
        <span class="line" appCutText>{{ group.name }}</span>
      </app-cell-menu>
      <ng-template #details>
        <h5>{{ group.name }}</h5>
        <ul>
          @for (member of group.members; track member.userGuid) {
            <li>
              <app-user-icon
                size="pre-small"
                [imageUrl]="member.avatars?.small_url"
                [name]="getFullUserName(member)"
              />
              <span class="line" appCutText>{{ getFullUserName(member) }}</span>
            </li>
          }
        </ul>
      </ng-template>
    } @else if (showsFormer() && workgroup().name) {
      <span class="line" appCutText>{{ workgroup().name }}</span>
    } @else {
      <app-empty-mark />
    }
  `,
  styleUrl: './workgroup.component.scss',
})
export class WorkgroupComponent {
  /** Undefined until the workgroups have been loaded. */
  readonly availableWorkgroups = input<readonly UsersGroup[]>();
  readonly workgroup = input.required<WorkgroupValue>();
  /** Whether to show the former name of a deleted workgroup. */
  readonly showsFormer = input(false, { transform: booleanAttribute });

  protected readonly actions = inject(ReportActions);
  /**
   * The template can only call members of the component, not imported functions.
   */
  protected readonly getFullUserName = getFullUserName;
  /**
   * Matching by guid makes a renamed workgroup appear under its new name: 'Old name' with guid 'a'
   * becomes 'Sales' if that is the name of 'a' now. The result is undefined both for a deleted
   * workgroup and while the list is loading.
   */
  protected readonly current = computed(() =>
    this.availableWorkgroups()?.find(({ guid }) => guid === this.workgroup().guid),
  );
}
