import { Directive, inject, output } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';

/** `url` is an object address: whoever no longer needs it may revoke it. */
export type DroppedFile = { file: File; url: SafeUrl };

/** Makes its element a drop zone for files. */
@Directive({
  selector: '[appDragNDropFile]',
  host: {
    '(dragover)': 'reportDrag($event)',
    '(dragleave)': 'endDrag($event)',
    '(drop)': 'takeFiles($event)',
  },
})
export class DragNDropFileDirective {
  /** The media types of the files over the zone; null when the drag has ended. */
  readonly dragOver = output<string[] | null>();
  readonly dragLeave = output();
  readonly files = output<DroppedFile[]>();

  private readonly sanitizer = inject(DomSanitizer);

  protected reportDrag(event: DragEvent): void {
    claim(event);
    const items = [...(event.dataTransfer?.items ?? [])];
    this.dragOver.emit(items.filter(({ kind }) => kind === 'file').map(({ type }) => type));
  }

  protected endDrag(event: DragEvent): void {
    claim(event);
    this.dragLeave.emit();
  }

  protected takeFiles(event: DragEvent): void {
    claim(event);
    this.dragOver.emit(null);
    const files = [...(event.dataTransfer?.files ?? [])].map((file) => ({
      file,
      url: this.sanitizer.bypassSecurityTrustUrl(URL.createObjectURL(file)),
    }));
    if (files.length) this.files.emit(files);
  }
}

/** Otherwise the window would open the file. */
function claim(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
