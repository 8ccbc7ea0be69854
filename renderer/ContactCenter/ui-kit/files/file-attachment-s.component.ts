import { Component, computed, input } from '@angular/core';
import { fileExtension } from '@core/utils/file-utils.model';
import { findFileFamily } from './file-family.model';

/** A small icon with the first letter of the file extension. Its colour shows the kind of file. */
@Component({
  selector: 'app-file-attachment-s',
  template: `{{ letter() }}`,
  styleUrl: './file-attachment-s.component.scss',
  host: { 'aria-hidden': 'true', '[class]': 'family()' },
})
export class FileAttachmentSComponent {
  readonly fileName = input('');

  protected readonly letter = computed(() =>
    fileExtension(this.fileName()).charAt(0).toUpperCase(),
  );
  protected readonly family = computed(() => findFileFamily(this.fileName()));
}
