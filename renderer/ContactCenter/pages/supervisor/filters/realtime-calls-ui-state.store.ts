/*
 * Keeps the selections of the dashboard's filters in memory and mirrors them in storage. The state
 * starts without selections, init then restores what was saved, and save updates both places
 * together. The storage keys are typed by the fields of the state, so a new field needs a key to
 * compile.
 */
import { inject, Service } from '@angular/core';
import { StorageService } from '@core/platform/storage.service';
import { BaseStore } from '@core/store/base-store';
import type { GuidSelection } from './agents-filter.model';

export type RealtimeCallsUiState = {
  /** Campaign ids. */
  SelectedCampaigns: readonly string[];
  SelectedEmployees: GuidSelection;
  SelectedWorkgroups: GuidSelection;
};

/**
 * Saved selections are found by these keys, so changing one loses what users have stored under it.
 */
const storageKeys = {
  SelectedCampaigns: 'bv_rt_selected_campaigns',
  SelectedEmployees: 'bv_rt_selected_employees',
  SelectedWorkgroups: 'bv_rt_selected_workgroups',
} as const satisfies Record<keyof RealtimeCallsUiState, string>;

/** The options selected in the dashboard's filters. Without a selection, a filter has no effect. */
@Service({ autoProvided: false })
export class RealtimeCallsUiStateStore extends BaseStore<RealtimeCallsUiState> {
  private readonly storageService = inject(StorageService);

  constructor() {
    super(
      {
        SelectedCampaigns: [],
        SelectedEmployees: { guids: [] },
        SelectedWorkgroups: { guids: [] },
      },
      { name: 'realtime-interactions-ui-state' },
    );
  }

  init(): boolean {
    this.restore('SelectedEmployees');
    this.restore('SelectedWorkgroups');
    this.restore('SelectedCampaigns');
    return true;
  }

  save<Field extends keyof RealtimeCallsUiState>(
    field: Field,
    selection: RealtimeCallsUiState[Field],
  ): void {
    this.merge({ [field]: selection });
    this.storageService.setItem(storageKeys[field], selection);
  }

  private restore(field: keyof RealtimeCallsUiState): void {
    const selection = this.storageService.getItem(storageKeys[field]);
    // If nothing is stored, the default from the constructor stays. An empty array is truthy, so a
    // cleared selection is restored too.
    if (selection) this.merge({ [field]: selection });
  }
}
