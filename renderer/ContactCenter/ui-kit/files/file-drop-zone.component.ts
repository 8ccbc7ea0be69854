import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, merge, of, Subject, switchMap, timer } from 'rxjs';
import { DragNDropFileDirective } from './drag-n-drop-file.directive';

/** Without a new drag event for this time, the drag has ended. */
const DRAG_END_MS = 500;

/** Lets the user drop a file anywhere on the content. */
@Component({
  selector: 'app-file-drop-zone',
  exportAs: 'dropZone',
  template: `
    <ng-content />
    @if (isDragging()) {
      <!-- Covers the content. Otherwise the drag would seem to end whenever the pointer enters
           another element. -->
      <div class="cover"></div>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
    }
    .cover {
      position: absolute;
      inset: 0;
    }
  `,
  hostDirectives: [DragNDropFileDirective],
})
export class FileDropZoneComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  /** Emits the first of the dropped files. */
  readonly dropped = output<File>();

  private readonly drags = new Subject<boolean>();
  readonly isDragging = toSignal(
    this.drags.pipe(
      switchMap((isOn) =>
        isOn ? merge(of(true), timer(DRAG_END_MS).pipe(map(() => false))) : of(false),
      ),
    ),
    { initialValue: false },
  );

  constructor() {
    const { dragOver, dragLeave, files } = inject(DragNDropFileDirective);
    dragOver.subscribe((types) => this.reportDrag(types));
    dragLeave.subscribe(() => this.reportDrag(null));
    files.subscribe(([first]) => {
      if (first && !this.disabled()) this.dropped.emit(first.file);
    });
  }

  private reportDrag(types: string[] | null): void {
    if (this.disabled()) return;
    this.drags.next(!!types?.length);
    this.dragFile.emit(types);
  }
}
