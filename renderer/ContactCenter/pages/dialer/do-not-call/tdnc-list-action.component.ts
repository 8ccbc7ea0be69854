/*
 * Shows an options menu for a do-not-call list and reports the chosen entry to the parent. It
 * changes nothing itself: adding, replacing, deleting and exporting are left to whoever listens to
 * its outputs, which carry the list's id.
 */
import { Component, computed, input, output } from '@angular/core';
import {
  IconDownloadComponent,
  IconPlusComponent,
  IconRefreshComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';

@Component({
  selector: 'app-tdnc-list-action',
  imports: [OptionsMenuComponent],
  template: `<app-options-menu includeButton [options]="options()" />`,
  styles: `
    :host {
      --options-button-position: static;
    }
  `,
})
export class TdncListActionComponent {
  readonly selectedTdncId = input.required<string>();

  readonly append = output<string>();
  readonly replace = output<string>();
  /**
   * Emitted directly on the click, without a confirmation in this component.
   */
  readonly delete = output<string>();
  readonly download = output<string>();

  protected readonly options = computed((): OptionsMenuOption[] => {
    // Read inside `computed`, so a new id rebuilds the entries, and each action emits the id that
    // it was built with.
    const id = this.selectedTdncId();
    return [
      { label: 'Add more', icon: IconPlusComponent, action: () => this.append.emit(id) },
      { label: 'Replace', icon: IconRefreshComponent, action: () => this.replace.emit(id) },
      { label: 'Delete all', icon: IconTrashComponent, action: () => this.delete.emit(id) },
      {
        label: 'Export to CSV',
        icon: IconDownloadComponent,
        action: () => this.download.emit(id),
        startsGroup: true,
      },
    ];
  });
}
