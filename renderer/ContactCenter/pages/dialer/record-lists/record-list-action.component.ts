/*
 * Offers a menu of actions for one record list and emits the id of the list when the user picks an
 * action. It changes nothing itself, so confirmation dialogs and requests are up to the parent.
 * The actions that need a new file are disabled while another upload is unfinished.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import {
  IconDownloadComponent,
  IconPlusComponent,
  IconRefreshComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';

@Component({
  selector: 'app-record-list-action',
  imports: [OptionsMenuComponent],
  template: `<app-options-menu includeButton [options]="options()" />`,
  styles: `
    :host {
      --options-button-position: static;
    }
  `,
  host: { 'id-test': 'record-list-actions-menu' },
})
export class RecordListActionComponent {
  readonly listId = input.required<string>();
  /** False while the user is mapping or importing another file. */
  readonly allowEditingFile = input(true, { transform: booleanAttribute });

  readonly append = output<string>();
  readonly replace = output<string>();
  readonly delete = output<string>();
  readonly download = output<string>();

  /**
   * Rebuilt when `allowEditingFile` changes. Only "Add more" and "Replace" get `disabled` and
   * `tooltip`, so deleting and exporting stay available during an upload.
   */
  protected readonly options = computed((): OptionsMenuOption[] => {
    const disabled = !this.allowEditingFile();
    const tooltip = disabled ? 'Finish or cancel the current upload first' : null;
    return [
      {
        label: 'Add more',
        icon: IconPlusComponent,
        // The id is read when the user clicks, not when the menu is built, so the action applies
        // to the current list even if the input has changed since.
        action: () => this.append.emit(this.listId()),
        disabled,
        tooltip,
        testId: 'record-list-actions-menu-add',
      },
      {
        label: 'Replace',
        icon: IconRefreshComponent,
        action: () => this.replace.emit(this.listId()),
        disabled,
        tooltip,
        testId: 'record-list-actions-menu-replace',
      },
      {
        label: 'Delete',
        icon: IconTrashComponent,
        action: () => this.delete.emit(this.listId()),
        testId: 'record-list-actions-menu-delete',
      },
      {
        label: 'Export to CSV',
        icon: IconDownloadComponent,
        action: () => this.download.emit(this.listId()),
        startsGroup: true,
        testId: 'record-list-actions-menu-download',
      },
    ];
  });
}
