/*
 * Shows the columns of a file with the record field that each one is mapped to, and lets the user
 * change the mapping before confirming it. The rows, the menu entries and the confirm check are
 * all computed from `matches`, so an edit only has to update that model. A menu choice applies to
 * `selectedColumn`, which therefore has to be set before `setMatch` runs. Confirming converts the
 * mapping to a list and emits it, and the import itself is left to the parent.
 */
import { booleanAttribute, Component, computed, input, model, output, signal } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import type {
  RecordListColumnCode,
  RecordListColumnMatch,
  RecordListColumnMetadata,
} from '@data/record-lists/record-list.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { FileAttachmentSComponent } from '@ui-kit/files/file-attachment-s.component';
import { FileChooserComponent } from '@ui-kit/files/file-chooser.component';
import { IconCheckComponent, IconInfoComponent } from '@ui-kit/icons/icons.component';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { DropdownInputComponent } from '@ui-kit/menus/dropdown-input.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  ColumnCodeLabel,
  type ColumnMatches,
  findFieldLabel,
  hasPhone,
  isFieldTaken,
  listMatches,
  matchColumn,
  unmatchColumn,
} from './column-matches.model';
import { IconMatcherComponent } from './icon-matcher.component';
import { IconResetComponent } from './record-list-icons.component';

/** Lets the user choose which record field each column of a file is imported into. */
@Component({
  selector: 'app-record-list-mapping-screen',
  imports: [
    CutTextDirective,
    DropdownInputComponent,
    FileAttachmentSComponent,
    FileChooserComponent,
    IconCheckComponent,
    IconInfoComponent,
    IconLabelDirective,
    IconMatcherComponent,
    IconResetComponent,
    InlineLoaderMediumComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatSlideToggle,
    TooltipDirective,
  ],
  templateUrl: './mapping-screen.component.html',
  styleUrl: './mapping-screen.component.scss',
})
export class MappingScreenComponent {
  readonly fileName = input.required<string>();
  readonly metadata = input.required<readonly RecordListColumnMetadata[]>();
  /**
   * Keyed by `clientColumnIndex`, not by the position of the row. Each edit is also emitted to the
   * parent, which can keep the mapping after this screen is gone.
   */
  readonly matches = model.required<ColumnMatches>();
  /** Whether unmapped columns are added to the notes. */
  readonly noteAutoMap = model(false);
  /** Whether another file is being read. If so, the user can't confirm the column mapping yet. */
  readonly isExternalLoading = input(false, { transform: booleanAttribute });
  readonly extensions = input.required<readonly string[]>();

  /**
   * Emits another file that the user has chosen in place of the current one.
   */
  readonly upload = output<File>();
  readonly confirm = output<RecordListColumnMatch[]>();
  readonly cancelUpload = output();

  /** The index of the column whose menu is open. */
  protected readonly selectedColumn = signal<number | null>(null);
  /**
   * Checked again after each edit, so resetting the last phone column blocks the confirmation.
   */
  protected readonly canConfirm = computed(
    () => !this.isExternalLoading() && hasPhone(this.matches()),
  );

  protected readonly rows = computed(() =>
    this.metadata().map(({ clientColumnIndex, clientColumnName, clientColumnExample }, place) => {
      // A name or example that consists only of spaces becomes empty and counts as absent below.
      const [name, example] = [clientColumnName?.trim(), clientColumnExample?.trim()];
      // The placeholders need both texts to be absent. The third column of a file then shows "(No
      // column name)" and "Column 3", because `place` starts at 0. A column with just an example
      // keeps that example.
      const isNameless = !name && !example;
      return {
        index: clientColumnIndex,
        name: isNameless ? '(No column name)' : name,
        example: isNameless ? `Column ${place + 1}` : example,
        field: findFieldLabel(this.matches().get(clientColumnIndex)),
      };
    }),
  );
  /**
   * Describes the menu entries for the column whose menu is open. If column 0 is mapped to
   * `Phone1`, its own menu marks `Phone1` as selected, while the menu of column 1 marks it as
   * taken.
   */
  protected readonly fields = computed(() => {
    const column = this.selectedColumn();
    // Compares with null because 0 is a valid column index.
    const selectedField = column === null ? undefined : this.matches().get(column);
    return ColumnCodeLabel.map(({ code, label }) => {
      // `isFieldTaken` isn't told which column is open, so the column's own field has to be
      // excluded from the taken ones with this flag.
      const isSelected = code === selectedField;
      return {
        code,
        label,
        isSelected,
        isTaken: !isSelected && isFieldTaken(this.matches(), code),
      };
    });
  });

  protected setMatch(code: RecordListColumnCode): void {
    const column = this.selectedColumn();
    // Without an open menu there is no column to map, so the choice is ignored.
    if (column !== null) this.matches.update((matches) => matchColumn(matches, column, code));
  }

  /**
   * Takes the column as an argument instead of reading `selectedColumn`, so it works without an
   * open menu.
   */
  protected resetMatch(column: number): void {
    this.matches.update((matches) => unmatchColumn(matches, column));
  }

  protected onConfirm(): void {
    const noteAutoMap = this.noteAutoMap();
    // The matches alone don't reveal which columns are unmapped. `listMatches` therefore gets the
    // metadata too, which it needs for `noteAutoMap`.
    this.confirm.emit(listMatches(this.metadata(), this.matches(), { noteAutoMap }));
  }
}
