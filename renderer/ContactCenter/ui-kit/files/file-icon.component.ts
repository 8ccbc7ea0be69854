import { booleanAttribute, Component, computed, input } from '@angular/core';
import { fileExtension } from '@core/utils/file-utils.model';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';
import { findFileFamily } from './file-family.model';

/** An icon that shows a file's extension and size. Its colour depends on the kind of file. */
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
  /**
   * Whether image files have an icon of their own. By default, they get the icon for unknown files,
   * because there is usually a preview beside it.
   */
  readonly colorsImages = input(false, { transform: booleanAttribute });

  protected readonly extension = computed(() => fileExtension(this.fileName()).trim());
  protected readonly family = computed(() => {
    const family = findFileFamily(this.fileName());
    return family === 'image' && !this.colorsImages() ? 'unknown' : family;
  });
}
