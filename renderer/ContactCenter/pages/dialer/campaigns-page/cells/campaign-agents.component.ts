/*
 * Looks up the users behind a campaign's agent ids and hands them to the template, along with a
 * display limit, entry heights and a name formatter. The ids flow from the input signal through an
 * observable lookup and back into a signal, from which the heights are derived.
 */
import { SlicePipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserStackComponent } from '@data/people/user-stack.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { BasicLabelComponent } from '@ui-kit/badges/basic-label.component';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { IconMoreHorizontalComponent } from '@ui-kit/icons/icons.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { switchMap } from 'rxjs';

const MAX_COUNT = 5;
const ENTRY_HEIGHT = 40;

/** Shows the agents as a stack of avatars that opens a list of all agents. */
@Component({
  selector: 'app-campaign-agents',
  imports: [
    BasicLabelComponent,
    CutTextDirective,
    DeletedIconComponent,
    IconMoreHorizontalComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    RowWindowDirective,
    SlicePipe,
    TooltipDirective,
    UserIconComponent,
    UserStackComponent,
  ],
  templateUrl: './campaign-agents.component.html',
  styleUrl: './campaign-agents.component.scss',
})
export class CampaignAgentsComponent {
  private readonly usersQuery = inject(UsersQuery);
  readonly agentGuids = input.required<readonly string[]>();

  /**
   * `switchMap` drops the lookup for the previous ids when new ones arrive, so a late result can't
   * replace the agents of the current list. The list is empty until the first result.
   */
  protected readonly agents = toSignal(
    toObservable(this.agentGuids).pipe(switchMap((guids) => this.usersQuery.selectMany(guids))),
    { initialValue: [] },
  );

  /**
   * Templates can only read members of the component, so the module's constant is repeated as a
   * field, as is the imported name function below.
   */
  protected readonly MAX_COUNT = MAX_COUNT;
  /**
   * Has one entry per agent, so three agents give [40, 40, 40].
   */
  protected readonly entryHeights = computed(() => this.agents().map(() => ENTRY_HEIGHT));
  protected readonly toName = getFullUserName;
}
