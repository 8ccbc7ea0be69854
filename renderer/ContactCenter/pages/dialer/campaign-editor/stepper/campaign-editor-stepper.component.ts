/*
 * Derives what the list of steps displays from several stores. The edited campaign supplies the
 * ids of agents, numbers and record lists, the data stores resolve them to entities, and `steps`
 * combines the resulting counts with the coverage state into marks and notes for each step. User
 * input takes the opposite path: handlers pass it to `CampaignEditorService`, which writes it to
 * the editor's store, and the signals read from there follow. The component therefore keeps no
 * editable state of its own.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { campaignModeLabel, isCampaignInProgress } from '@data/campaigns/campaign-rules.model';
import { UserStackComponent } from '@data/people/user-stack.component';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { UsersQuery } from '@data/users/users.query';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { map, switchMap } from 'rxjs';
import { CampaignEditorAnalytics } from '../../analytics/campaign-editor-analytics';
import { LocalPresenceStore } from '../../local-presence/local-presence.store';
import { RecordListChoice } from '../../record-lists/record-list-choice';
import { CampaignEditorStepType, getStepMarks } from '../state/campaign-editor-steps.model';
import { CampaignEditorQuery } from '../state/campaign-editor.query';
import { CampaignEditorService } from '../state/campaign-editor.service';
import { BusinessNumberListComponent } from './business-number-list.component';
import { CampaignEditorStepperItemComponent } from './campaign-editor-stepper-item.component';
import { findStepNote } from './step-notes.model';

/** Lists the steps of the editor, each with a summary of its settings. */
@Component({
  selector: 'app-campaign-editor-stepper',
  imports: [
    BusinessNumberListComponent,
    CampaignEditorStepperItemComponent,
    CutTextDirective,
    IconInfoComponent,
    PlainFilterItemComponent,
    ScrollableContainerComponent,
    TooltipDirective,
    UserStackComponent,
  ],
  templateUrl: './campaign-editor-stepper.component.html',
  styleUrl: './campaign-editor-stepper.component.scss',
  host: { '[class.compact]': 'compact()' },
})
export class CampaignEditorStepperComponent {
  readonly compact = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly usersQuery = inject(UsersQuery);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly recordListsQuery = inject(RecordListsQuery);
  private readonly recordListChoice = inject(RecordListChoice);

  protected readonly StepTypeEnum = CampaignEditorStepType;
  protected readonly LOCAL_PRESENCE_ROTATION_MESSAGE =
    'Manage algorithms that automate business number rotation to improve performance and efficiency';

  /**
   * Undefined until the query first emits, because `toSignal` gets no initial value here. Code
   * that reads it has to handle that.
   */
  protected readonly campaign = toSignal(this.campaignEditorQuery.selectUpdate());
  /**
   * Only decides which steps are disabled. The marks and notes are based on `campaign` instead.
   */
  private readonly storedCampaign = toSignal(this.campaignEditorQuery.selectCurrentCampaign());
  private readonly stepper = toSignal(this.campaignEditorQuery.select('stepper'));
  /**
   * `switchMap` drops the subscription for the previous agents as soon as the selection changes,
   * so a late result for old ids can't replace the current one. Deleted users are left out, so
   * this list can be shorter than the campaign's `agents`.
   */
  protected readonly agents = toSignal(
    this.campaignEditorQuery
      .selectUpdate(({ agents }) => agents)
      .pipe(
        switchMap((guids) => this.usersQuery.selectMany(guids)),
        map((users) => users.filter(({ is_deleted }) => !is_deleted)),
      ),
    { initialValue: [] },
  );
  /**
   * A campaign without `businessNumbers` is treated like one with an empty selection.
   */
  protected readonly numbers = toSignal(
    this.campaignEditorQuery
      .selectUpdate(({ generalSettings }) => generalSettings.businessNumbers)
      .pipe(switchMap((numbers = []) => this.businessNumbersQuery.selectMany(numbers))),
    { initialValue: [] },
  );
  /**
   * Uses just the first record list. `CampaignEditorService.setRecordList` stores at most one, so
   * no other selection made there is ignored.
   */
  private readonly recordList = toSignal(
    this.campaignEditorQuery
      .selectUpdate(({ recordLists }) => recordLists[0] ?? '')
      .pipe(switchMap((id) => this.recordListsQuery.selectEntity(id))),
  );

  /**
   * Tells `steps` whether the resolved agents can be counted. Before the users are loaded, a
   * missing user can't be told apart from a deleted one.
   */
  private readonly areUsersLoaded = this.usersQuery.selectSignal(
    (query) => query.getValue().cached,
  );
  private readonly numbersCount = this.businessNumbersQuery.selectSignal(
    (query) => query.filterExisting(this.campaign()?.generalSettings.businessNumbers ?? []).length,
  );
  private readonly areListsLoaded = this.recordListsQuery.selectSignal(
    (query) => query.getValue().cached,
  );

  protected readonly steps = computed(() => {
    const campaign = this.campaign();
    const storedCampaign = this.storedCampaign();
    const stepper = this.stepper();
    // The steps appear together once all three sources have emitted. Until then the list is empty.
    if (!campaign || !storedCampaign || !stepper) return [];
    const { agents, recordLists } = campaign;
    // These counts should cover items that still exist, since a campaign can keep the ids of
    // deleted ones. Until users or lists are loaded, the ids themselves are counted, so that a
    // step doesn't report a missing selection too early. For example, 3 chosen agents count as 3
    // while the users are loading, and as 2 afterwards if one of them has been deleted.
    const countsAndCoverage = {
      numbers: this.numbersCount(),
      agents: (this.areUsersLoaded() ? this.agents() : agents).length,
      lists: this.areListsLoaded() ? Number(!!this.recordListChoice.listId()) : recordLists.length,
      isCoverageIncomplete:
        this.localPresenceStore.valid() && this.localPresenceStore.nonEffective(),
    };
    // `position` has to stay the index in the store's `steps`, because `activeStep` and
    // `markStepAsTouched` use the same index. Filtering or sorting the steps here would break that
    // match.
    return stepper.steps.map((step, position) => ({
      type: step.type,
      title: step.title,
      isActive: position === stepper.activeStep,
      isDisabled:
        isCampaignInProgress(storedCampaign.state) && step.disableOnRunningCampaign(storedCampaign),
      marks: getStepMarks(step, campaign, countsAndCoverage),
      note: findStepNote(step.type, campaign, countsAndCoverage),
    }));
  });
  /**
   * Undefined until the campaign has arrived.
   */
  protected readonly modeLabel = computed(() => {
    const campaign = this.campaign();
    return campaign && campaignModeLabel(campaign.mode);
  });
  /**
   * The name and size of the record list. For a running campaign, the values date from its start,
   * because a running campaign ignores later changes to the list.
   */
  protected readonly shownList = computed(() => {
    const [campaign, list] = [this.campaign(), this.recordList()];
    if (campaign?.state === 'Running') {
      // The count falls back to 1 if the campaign doesn't have one from its start.
      const { recordListNameOnRun, sessionsCountOnRun = 1 } = campaign;
      return { name: recordListNameOnRun, count: sessionsCountOnRun };
    }
    // Undefined if no list is found. The count contains only the valid lines of the list.
    return list && { name: list.name, count: list.validLines };
  });

  protected onStepSelect(step: number): void {
    const { activeStep = 0 } = this.stepper() ?? {};
    // Selecting the active step again does nothing. Otherwise `setActiveStep` would mark it as
    // touched although the user hasn't left it.
    if (step !== activeStep) this.campaignEditorService.setActiveStep(step, activeStep);
  }

  protected changeLocalPresence(isOn: boolean): void {
    this.campaignEditorService.setLocalPresence(isOn);
    // Sent on each toggle, whether or not the user saves the campaign later.
    this.campaignEditorAnalytics.sendToggleLocalPresence(isOn);
  }
}
