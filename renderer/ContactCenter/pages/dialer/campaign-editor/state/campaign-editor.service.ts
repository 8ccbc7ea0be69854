import { inject, Service } from '@angular/core';
import { transaction } from '@core/store/transaction';
import type { IsoText } from '@core/utils/iso-text.model';
import type {
  BusinessDay,
  CampaignMode,
  DialerSettings,
  WeekDay,
} from '@data/campaigns/campaign.model';
import type { DispositionAssignments } from '@data/dispositions/disposition.model';
import type { CampaignDelta } from './campaign-delta.model';
import { type CampaignEditorState, CampaignEditorStore } from './campaign-editor.store';

type GeneralDelta = NonNullable<CampaignDelta['generalSettings']>;

/** Collects the user's changes in the editor's store, without validating or saving them. */
@Service({ autoProvided: false })
export class CampaignEditorService {
  private readonly campaignEditorStore = inject(CampaignEditorStore);

  /** Opens a step of the editor, and marks the previous step as touched. */
  setActiveStep(activeStep: number, previousStep: number): void {
    transaction(() => {
      this.markStepAsTouched(previousStep);
      this.campaignEditorStore.update(({ stepper }) => ({ stepper: { ...stepper, activeStep } }));
    });
  }

  markStepAsTouched(index: number): void {
    this.campaignEditorStore.update(({ stepper }) => ({
      stepper: {
        ...stepper,
        steps: stepper.steps.map((step, position) =>
          position === index ? { ...step, touched: true } : step,
        ),
      },
    }));
  }

  setUpdatedName(name: string): void {
    this.updateDelta({ name });
  }

  setDescription(description: string): void {
    this.updateGeneralSettings({ description });
  }

  setStartDate(start: IsoText | undefined): void {
    this.updateGeneralSettings({ start });
  }

  setEndDate(end: IsoText | undefined): void {
    this.updateGeneralSettings({ end });
  }

  setTimezone(timezone: string): void {
    this.updateBusinessHours({ timezone });
  }

  setBusinessHours(day: WeekDay, hours: BusinessDay, week: readonly BusinessDay[]): void {
    this.updateBusinessHours({ weekSchedule: week.with(day, hours) });
  }

  setMode(mode: CampaignMode): void {
    this.updateDelta({ mode });
  }

  setAgents(agents: readonly string[]): void {
    this.updateDelta({ agents: [...agents] });
  }

  setNumbers(numbers: readonly string[]): void {
    this.updateGeneralSettings({ businessNumbers: [...numbers] });
  }

  setLocalPresence(localPresence: boolean): void {
    this.updateGeneralSettings({ localPresence });
  }

  /** Selects the campaign's record list. Without an id, removes the list from the campaign. */
  setRecordList(id: string | null | undefined): void {
    transaction(() => {
      const isDeselected = !id;
      if (isDeselected) this.markListAsEdited();
      this.updateDelta({ recordLists: isDeselected ? [] : [id] });
    });
  }

  markListAsEdited(): void {
    this.campaignEditorStore.update({ isRecordListEdited: true });
  }

  /**
   * Prevents saving while the user is mapping the columns of a file, or while an import is creating
   * or replacing a record list. Null allows saving again.
   */
  setListUpload(listUpload: CampaignEditorState['listUpload']): void {
    this.campaignEditorStore.update({ listUpload });
  }

  /** Replaces all earlier changes to the dialer settings, so pass the complete settings. */
  setDialerSettings(dialerSettings: DialerSettings): void {
    this.updateDelta({ dialerSettings });
  }

  setDispositionAssignments(dispositionAssignments: DispositionAssignments): void {
    this.updateDelta(({ dialerSettings }) => ({
      dialerSettings: { ...dialerSettings, dispositionAssignments },
    }));
  }

  private updateGeneralSettings(change: GeneralDelta): void {
    this.updateDelta(({ generalSettings }) => ({
      generalSettings: { ...generalSettings, ...change },
    }));
  }

  private updateBusinessHours(change: GeneralDelta['businessHours']): void {
    this.updateDelta(({ generalSettings }) => ({
      generalSettings: {
        ...generalSettings,
        businessHours: { ...generalSettings?.businessHours, ...change },
      },
    }));
  }

  private updateDelta(change: CampaignDelta | ((delta: CampaignDelta) => CampaignDelta)): void {
    this.campaignEditorStore.update(({ delta }) => ({
      delta: { ...delta, ...(typeof change === 'function' ? change(delta) : change) },
    }));
  }
}
