import {
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, MatSlideToggle } from '@angular/material/slide-toggle';
import { formatDurationWords } from '@core/utils/duration-format.model';
import {
  areAttemptsConfigurable,
  type Disposition,
  type DispositionAssignment,
} from '@data/dispositions/disposition.model';
import { DispositionsService } from '@data/dispositions/dispositions.service';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { ModalService } from '@ui-kit/modal/modal.service';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { CampaignEditorAnalytics } from '../../../analytics/campaign-editor-analytics';
import { type RetryDefaults, summarizeRetry } from './assignment-form.model';
import { DispositionAssignmentComponent } from './disposition-assignment.component';
import { DispositionIconComponent } from './disposition-icon.component';

const finalAssignment: DispositionAssignment = { resultCode: 'Final' };

/** A row with one call outcome and what the campaign does after it. */
@Component({
  selector: 'app-disposition',
  imports: [
    DispositionAssignmentComponent,
    DispositionIconComponent,
    MatSlideToggle,
    TextInputInlineComponent,
    TooltipDirective,
  ],
  templateUrl: './disposition.component.html',
  styleUrl: './disposition.component.scss',
  // Stops Material's switch from toggling on click, because the parent component decides whether
  // `isActive` changes.
  viewProviders: [
    { provide: MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, useValue: { disableToggleValue: true } },
  ],
  host: { '[class.included]': 'isAgentDisposition() && isActive()', '[class.off]': 'disabled()' },
})
export class DispositionComponent {
  readonly disposition = input.required<Disposition>();
  readonly assignment = input(finalAssignment, {
    transform: (assignment?: DispositionAssignment) => assignment ?? finalAssignment,
  });
  readonly defaults = input.required<RetryDefaults>();
  /** Whether other campaigns also use the disposition. If so, renaming it affects them too. */
  readonly isUsedInCampaigns = input(false, { transform: booleanAttribute });
  /** Whether the campaign uses this agent disposition. */
  readonly isActive = input(false, { transform: booleanAttribute });
  /** Whether the row is the form for a new disposition. */
  readonly create = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly assignmentUpdated = output<DispositionAssignment>();
  /** Emits true to switch the disposition on, and false to switch it off. */
  readonly enabled = output<boolean>();
  /** Emits the id of the new disposition. */
  readonly created = output<string>();
  readonly creationCancel = output();

  private readonly dispositionsService = inject(DispositionsService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly modalService = inject(ModalService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly nameField = viewChild.required(TextInputInlineComponent);
  private readonly switch = viewChild(MatSlideToggle);

  protected readonly isAgentDisposition = computed(() => this.disposition().type === 'Agent');
  protected readonly canSetMaxAttempts = computed(() =>
    areAttemptsConfigurable(this.disposition()),
  );
  protected readonly isNameEdited = signal(false);
  protected readonly isSaving = signal(false);
  protected readonly summary = computed(() => summarizeRetry(this.assignment(), this.defaults()));
  protected readonly toWords = formatDurationWords;

  focus(): void {
    this.nameField().onEdit(true);
  }

  /** Focuses the row's switch and scrolls the row into view. */
  focusSwitch(): void {
    this.host.scrollIntoView({ block: 'nearest' });
    this.switch()?.focus();
  }

  /**
   * Opens the name field. If other campaigns also use the disposition, asks the user whether to
   * continue.
   */
  protected async startEditingName(): Promise<void> {
    this.isNameEdited.set(true);
    const isNewDisposition = this.create();
    const isSharedDisposition = !isNewDisposition && this.isUsedInCampaigns();
    if (!isSharedDisposition) return;
    const isConfirmed = await this.modalService.ask({
      title: 'Edit disposition',
      description:
        'This disposition is used in other campaigns.\nIf you edit the name, it will change in other campaigns too. Do you want to continue?',
      confirmText: 'Yes, continue',
      cancelText: 'Cancel',
    });
    if (!isConfirmed) this.isNameEdited.set(false);
  }

  /** Saves the disposition's name. If that fails, the field stays open with the new name. */
  protected async saveName(text: string): Promise<void> {
    const name = text.trim();
    this.campaignEditorAnalytics.sendSaveAgentDispositionEvent();
    this.isSaving.set(true);
    // The name field reopens only if it has been rendered as saving. Without this call, a save that
    // fails before the next render would leave the field closed.
    this.changeDetectorRef.detectChanges();
    const isNewDisposition = this.create();
    if (isNewDisposition) {
      const newId = await this.dispositionsService.create(name);
      if (newId) this.created.emit(newId);
    } else {
      const isRenamed = await this.dispositionsService.replace({ ...this.disposition(), name });
      if (isRenamed) this.isNameEdited.set(false);
    }
    this.isSaving.set(false);
  }

  protected cancelName(): void {
    this.isNameEdited.set(false);
    if (this.create()) this.creationCancel.emit();
  }

  protected toggle(): void {
    const willBeActive = !this.isActive();
    this.enabled.emit(willBeActive);
    this.campaignEditorAnalytics.sendEnabledAgentDispositionEvent(willBeActive);
  }

  protected updateAssignment(assignment: DispositionAssignment): void {
    this.assignmentUpdated.emit(assignment);
    if (this.isAgentDisposition()) return;
    this.campaignEditorAnalytics.sendSystemDispositionInfoEvent(this.disposition(), assignment);
  }
}
