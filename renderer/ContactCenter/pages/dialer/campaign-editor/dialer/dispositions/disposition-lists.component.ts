/*
 * Manages which call outcomes a campaign handles and what happens after each of them. The campaign
 * input is the source of truth for the enabled assignments, and every switch or edit emits a
 * complete new map instead of changing that input. Beside it, a local map remembers the settings
 * of outcomes that are switched off. The rows come from a query that follows the campaign's mode
 * and are split into system and agent dispositions. Adding a row first shows a creation row, then
 * moves the focus to the created one.
 */
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import {
  type Disposition,
  type DispositionAssignment,
  type DispositionAssignments,
  isAgentDisposition,
  isSystemDisposition,
  SystemDispositionId,
} from '@data/dispositions/disposition.model';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { switchMap } from 'rxjs';
import { isProgressiveOrPredictive, startedText } from '../dialing-fields.model';
import type { RetryDefaults } from './assignment-form.model';
import { DispositionComponent } from './disposition.component';
import { listUsedDispositionIds } from './used-dispositions.model';

const MAX_AGENT_DISPOSITIONS_COUNT = 30;

/**
 * A placeholder for the row in which the user creates a disposition; "new" is not the id of a
 * stored one.
 */
const newDisposition: Disposition = { id: 'new', name: '', type: 'Agent' };

/** Lists the dispositions, which are the possible outcomes of the campaign's calls. */
@Component({
  selector: 'app-disposition-lists',
  imports: [
    DispositionComponent,
    IconPlusComponent,
    MatSlideToggle,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './disposition-lists.component.html',
  styleUrl: './disposition-lists.component.scss',
})
export class DispositionListsComponent {
  readonly campaign = input.required<Campaign>();
  readonly defaults = input.required<RetryDefaults>();
  readonly isInProgress = input.required<boolean>();
  /**
   * Carries all enabled assignments, not just the changed one, so an id that is absent has been
   * switched off.
   */
  readonly dispositionAssignmentChanged = output<DispositionAssignments>();
  readonly answeringMachineDetectionChanged = output<boolean>();

  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly injector = inject(Injector);
  /**
   * Undefined until the creation row is rendered, so callers have to allow for that.
   */
  private readonly creationRow = viewChild<DispositionComponent>('creation');
  private readonly rows = viewChildren(DispositionComponent);

  protected readonly newDisposition = newDisposition;
  protected readonly startedText = startedText;
  /**
   * True only during the first load. A reload must not hide the rows, because the user may be
   * typing in one of them.
   */
  protected readonly isLoading = inject(DispositionsQuery).selectSignal((query) => {
    const { loading, cached } = query.getValue();
    return loading && !cached;
  });

  private readonly mode = computed(() => this.campaign().mode);
  protected readonly isProgressiveOrPredictiveCampaign = computed(() =>
    isProgressiveOrPredictive(this.mode()),
  );
  /**
   * True if a progressive or predictive campaign has started. Its dispositions are then read-only.
   */
  protected readonly isLocked = computed(
    () => this.isProgressiveOrPredictiveCampaign() && this.isInProgress(),
  );
  protected readonly isDetectionOn = computed(
    () => !!this.campaign().dialerSettings.answeringMachineDetection,
  );

  /**
   * When the mode changes, `switchMap` drops the subscription for the old mode, so late results
   * for it can't replace the new list. The list is empty until the query first emits.
   */
  private readonly dispositions = toSignal(
    toObservable(this.mode).pipe(
      switchMap((mode) => this.campaignsQuery.selectDispositionsByMode(mode)),
    ),
    { initialValue: [] },
  );
  protected readonly systemDispositions = computed(() =>
    this.dispositions().filter(isSystemDisposition),
  );
  protected readonly agentDispositions = computed(() =>
    this.dispositions().filter(isAgentDisposition),
  );

  protected readonly enabledAssignments = computed(
    () => this.campaign().dialerSettings.dispositionAssignments ?? {},
  );
  /**
   * What the campaign does after each call outcome. Includes dispositions that are switched off, so
   * that switching one back on restores its settings.
   */
  protected readonly changedAssignments = linkedSignal<
    DispositionAssignments,
    DispositionAssignments
  >({
    source: this.enabledAssignments,
    // Enabled values win over remembered ones, and ids missing from `enabled` are kept. If A is
    // "Retry" and B is "Final", switching A off leaves only B enabled, yet A is still remembered
    // here as "Retry". On the first run there is no previous value, and spreading undefined adds
    // nothing.
    computation: (enabled, previous) => ({ ...previous?.value, ...enabled }),
  });

  private readonly campaigns = toSignal(this.campaignsQuery.selectAll(), { initialValue: [] });
  /**
   * A separate signal, so that a new campaign object with the same id doesn't recompute `usedIds`.
   */
  private readonly campaignId = computed(() => this.campaign().id);
  protected readonly usedIds = computed(() =>
    listUsedDispositionIds(this.campaigns(), this.campaignId()),
  );

  protected readonly isAddingAgentDisposition = signal(false);
  /**
   * Only agent dispositions count towards the limit: with 29 of them adding is still offered, with
   * 30 it isn't.
   */
  protected readonly isAddingOffered = computed(
    () => this.agentDispositions().length < MAX_AGENT_DISPOSITIONS_COUNT,
  );

  /**
   * Returns the reason why the user can't change what happens after this call outcome, or null if
   * they can.
   */
  protected getLockReason({ id }: Disposition): string | null {
    // The start lock is checked first, because turning on detection wouldn't unlock a started
    // campaign.
    if (this.isLocked()) return startedText;
    // Only the answering machine outcome depends on detection, and only in these two modes. In a
    // preview campaign it stays editable.
    const needsDetection =
      this.isProgressiveOrPredictiveCampaign() && id === SystemDispositionId.answeringMachine;
    return needsDetection && !this.isDetectionOn()
      ? 'This option is unavailable when Answering machine detection is disabled'
      : null;
  }

  protected switchDisposition(id: string, isOn: boolean): void {
    // Works on a copy, because the map belongs to the campaign input.
    const assignments: DispositionAssignments = { ...this.enabledAssignments() };
    // An outcome that was on before, or was edited while off, gets its remembered settings back.
    // One without any starts as "Final".
    if (isOn) assignments[id] = this.changedAssignments()[id] ?? { resultCode: 'Final' };
    else delete assignments[id];
    this.dispositionAssignmentChanged.emit(assignments);
  }

  protected updateAssignment(id: string, assignment: DispositionAssignment): void {
    // The edit is remembered even if the outcome is switched off, so that it applies once the user
    // switches it on.
    this.changedAssignments.update((assignments) => ({ ...assignments, [id]: assignment }));
    const enabled = this.enabledAssignments();
    // Emitting for an outcome that is off would add its id to the map and thereby switch it on.
    if (enabled[id]) this.dispositionAssignmentChanged.emit({ ...enabled, [id]: assignment });
  }

  protected focusCreatedRow(id: string): void {
    this.isAddingAgentDisposition.set(false);
    // The rows are read when the callback runs, not when it is created, so that the new row can be
    // found. If no row has this id, nothing is focused.
    const focusRow = () =>
      this.rows()
        .find((row) => row.disposition().id === id)
        ?.focusSwitch();
    // The injector is passed explicitly because this method runs outside an injection context,
    // where `afterNextRender` would otherwise throw.
    afterNextRender(focusRow, { injector: this.injector });
  }

  protected startAdding(): void {
    this.isAddingAgentDisposition.set(true);
    // The creation row doesn't exist yet when the signal is set, so the focus is put off until
    // Angular has had a chance to render it.
    setTimeout(() => this.creationRow()?.focus());
  }
}
