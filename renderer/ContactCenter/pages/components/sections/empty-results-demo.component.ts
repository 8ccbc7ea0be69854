/*
 * Shows two empty-result messages next to a zone that accepts dropped files. The zone's events
 * fill two signals: one highlights it during a drag, the other turns the files into download
 * links.
 */
import { Component, signal } from '@angular/core';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { type DroppedFile, DragNDropFileDirective } from '@ui-kit/files/drag-n-drop-file.directive';

@Component({
  selector: 'app-empty-results-demo',
  imports: [DragNDropFileDirective, EmptyResultsComponent],
  template: `
    <h2>Empty results and the drop zone</h2>
    <div class="row">
      <app-empty-results showAction />
      <app-empty-results variant="search" />
      <div
        class="zone"
        appDragNDropFile
        [class.over]="types().length"
        (dragOver)="types.set($event ?? [])"
        (dragLeave)="types.set([])"
        (files)="dropped.set($event)"
      >
        @for (item of dropped(); track item) {
          <a [href]="item.url" [download]="item.file.name">{{ item.file.name }}</a>
        } @empty {
          Drop files here
        }
      </div>
    </div>
  `,
  styles: `
    .row {
      display: grid;
      grid-template-columns: 1fr 1fr 240px;
      gap: 16px;
    }
    .zone {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 8px;
      border: 1px dashed var(--border-strong);
      border-radius: 16px;
    }
    .over {
      background: var(--tint-selected);
    }
  `,
})
export class EmptyResultsDemoComponent {
  /**
   * The zone is highlighted while this list has entries. A null from dragOver becomes an empty
   * list, so reading its length can't fail.
   */
  protected readonly types = signal<string[]>([]);
  /**
   * Each drop replaces the previous files instead of adding to them. While it is empty, the zone
   * shows its hint.
   */
  protected readonly dropped = signal<DroppedFile[]>([]);
}
