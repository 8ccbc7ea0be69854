import { Directive, inject, output } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';

/** `url` is an object URL. Revoke it when it is no longer needed. */
export type DroppedFile = { file: File; url: SafeUrl };

@Directive({
  selector: '[appDragNDropFile]',
  host: {
    '(dragover)': 'reportDrag($event)',
    '(dragleave)': 'endDrag($event)',
    '(drop)': 'takeFiles($event)',
  },
})
export class DragNDropFileDirective {
  /**
   * Emits the media types of the files that are dragged over the element, and null after a drop.
   */
  readonly dragOver = output<string[] | null>();
  readonly dragLeave = output();
  readonly files = output<DroppedFile[]>();

  private readonly sanitizer = inject(DomSanitizer);

  protected reportDrag(event: DragEvent): void {
    preventOpening(event);
    const items = [...(event.dataTransfer?.items ?? [])];
    this.dragOver.emit(items.filter(({ kind }) => kind === 'file').map(({ type }) => type));
  }

  protected endDrag(event: DragEvent): void {
    preventOpening(event);
    this.dragLeave.emit();
  }

  protected takeFiles(event: DragEvent): void {
    preventOpening(event);
    this.dragOver.emit(null);
    const files = [...(event.dataTransfer?.files ?? [])].map((file) => ({
      file,
      url: this.sanitizer.bypassSecurityTrustUrl(URL.createObjectURL(file)),
    }));
    if (files.length) this.files.emit(files);
  }
}

/** Without this, the browser would replace the whole application with the dropped file. */
function preventOpening(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
