import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { outputFromObservable, toSignal } from '@angular/core/rxjs-interop';
import { filter, map, merge, of, share, Subject, switchMap, timer } from 'rxjs';
import { DragNDropFileDirective } from './drag-n-drop-file.directive';

/** If there is no new drag event for this long, the drag has ended. */
const DRAG_END_MS = 500;

/** Lets the user drop a file anywhere on the content. */
@Component({
  selector: 'app-file-drop-zone',
  exportAs: 'dropZone',
  template: `
    <ng-content />
    @if (isDragging()) {
      <!-- Receives all further drag events. If the content received them, a drop would be lost when
           the content changes under the pointer. -->
      <div class="cover" (dragleave)="draggedTypes.next(null)"></div>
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
  /** Emits only the first file if the user drops several. */
  readonly dropped = output<File>();

  protected readonly draggedTypes = new Subject<string[] | null>();
  private readonly currentTypes$ = this.draggedTypes.pipe(
    filter(() => !this.disabled()),
    switchMap((types) =>
      types?.length ? merge(of(types), timer(DRAG_END_MS).pipe(map(() => null))) : of(null),
    ),
    share(),
  );
  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = outputFromObservable(this.currentTypes$);
  readonly isDragging = toSignal(this.currentTypes$.pipe(map((types) => types !== null)), {
    initialValue: false,
  });

  constructor() {
    const { dragOver, files } = inject(DragNDropFileDirective);
    dragOver.subscribe((types) => this.draggedTypes.next(types));
    files.subscribe(([first]) => {
      if (first && !this.disabled()) this.dropped.emit(first.file);
    });
  }
}
