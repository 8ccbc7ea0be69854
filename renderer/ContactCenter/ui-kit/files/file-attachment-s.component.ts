import { Component, computed, input } from '@angular/core';
import { fileExtension } from '@core/utils/file-utils.model';
import { findFileFamily } from './file-family.model';

/** Shows the first letter of a file extension. The colour depends on the kind of file. */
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
