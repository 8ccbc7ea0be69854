import { Component, computed, input } from '@angular/core';
import { fileExtension } from '@core/utils/file-utils.model';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';

const families = {
  text: ['txt', 'vcf'],
  media: ['mp3', 'mp4', 'wav'],
  document: ['doc', 'docx', 'rtf'],
  table: ['xls', 'xlsx', 'csv'],
  pdf: ['pdf'],
  archive: ['zip', 'rar'],
};

/** A sheet in the colour of the file's kind, with its extension and size. */
@Component({
  selector: 'app-file-icon',
  imports: [FileSizePipe],
  template: `
    <span class="extension">{{ extension() }}</span>
    @if (family() === 'unknown') {
      <span class="unknown" aria-hidden="true">?</span>
    }
    @if (sizeBytes(); as size) {
      <span>{{ size | fileSize }}</span>
    }
  `,
  styleUrl: './file-icon.component.scss',
  host: { '[class]': 'family()' },
})
export class FileIconComponent {
  readonly fileName = input.required<string>();
  readonly sizeBytes = input<number>();

  protected readonly extension = computed(() => fileExtension(this.fileName()).trim());
  protected readonly family = computed(
    () =>
      Object.entries(families).find(([, names]) => names.includes(this.extension()))?.[0] ??
      'unknown',
  );
}
