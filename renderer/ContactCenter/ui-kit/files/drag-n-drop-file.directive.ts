import { Directive, inject, output } from '@angular/core';
import { DomSanitizer, type SafeUrl } from '@angular/platform-browser';

/** `url` is an object URL. Revoke it when it is no longer needed. */
export type DroppedFile = { file: File; url: SafeUrl };

@Directive({
  selector: '[appDragNDropFile]',
  host: {
    // Without this handler, the browser refuses a file that is dropped immediately.
    '(dragenter)': 'reportDrag($event)',
    '(dragover)': 'reportDrag($event)',
    '(dragleave)': 'endDrag($event)',
    '(drop)': 'emitDroppedFiles($event)',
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
    keepBrowserFromOpeningFile(event);
    const items = [...(event.dataTransfer?.items ?? [])];
    this.dragOver.emit(items.filter(({ kind }) => kind === 'file').map(({ type }) => type));
  }

  protected endDrag(event: DragEvent): void {
    keepBrowserFromOpeningFile(event);
    this.dragLeave.emit();
  }

  protected emitDroppedFiles(event: DragEvent): void {
    keepBrowserFromOpeningFile(event);
    this.dragOver.emit(null);
    const droppedFiles = [...(event.dataTransfer?.files ?? [])].map((file) => ({
      file,
      url: this.sanitizer.bypassSecurityTrustUrl(URL.createObjectURL(file)),
    }));
    if (droppedFiles.length) this.files.emit(droppedFiles);
  }
}

/** Without this, the browser would replace the whole application with the dropped file. */
function keepBrowserFromOpeningFile(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
