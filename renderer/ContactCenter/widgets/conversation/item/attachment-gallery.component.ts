/*
 * Lays out one button per image in a CSS grid. The number of tiles selects the grid template that
 * is set on the host, and each button claims the area named after its index, so `mosaicAreas` and
 * `tileArea` must produce the same names. A click only emits the index; opening the image is up to
 * the parent. Buttons of expired images are disabled and emit nothing, and a broken picture shows
 * its file name.
 */
import { Component, computed, input, output } from '@angular/core';
import type { CommunicationAttachment } from '@data/communications/communication-item.model';
import { PictureDirective } from '@ui-kit/directives/picture.directive';
import { MAX_COUNT, mosaicAreas, tileArea } from './attachment-gallery.model';

/** Shows the images of a message as a mosaic. For an expired image, the tile shows "Expired". */
@Component({
  selector: 'app-attachment-gallery',
  imports: [PictureDirective],
  template: `
    @for (image of tiles(); track $index; let index = $index) {
      <button
        type="button"
        [style.grid-area]="tileArea(index)"
        [disabled]="image.isExpired"
        (click)="selected.emit(index)"
      >
        @if (image.isExpired) {
          <span>Expired</span>
        } @else {
          <img #picture="picture" [appPicture]="image.fileUrl" [alt]="image.fileName" />
          @if (picture.isBroken()) {
            <span>{{ image.fileName }}</span>
          }
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-rows: minmax(0, 1fr);
      gap: 2px;
      width: 320px;
      max-width: 100%;
      height: 180px;
      overflow: hidden;
      border-radius: var(--radius-m);
    }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      overflow: hidden;
      color: var(--text-muted);
      background: var(--tint-pressed);
      font: var(--text-small);

      &:focus-visible {
        outline-offset: -2px;
      }
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
      transition: filter var(--animation-duration);

      &:hover {
        filter: brightness(0.9);
      }
    }
  `,
  host: { '[style.grid-template-areas]': 'areas()' },
})
export class AttachmentGalleryComponent {
  readonly attachments = input.required<readonly CommunicationAttachment[]>();
  /** Emits the index of the clicked image in `attachments`. */
  readonly selected = output<number>();

  /**
   * Cutting from the start keeps each tile's index equal to its index in `attachments`, which
   * `selected` relies on. Of 12 images, 0 to 9 get a tile.
   */
  protected readonly tiles = computed(() => this.attachments().slice(0, MAX_COUNT));
  /**
   * Counts the tiles, not the attachments, so the layout has one area per button. Three tiles give
   * `"tile-0 tile-1" "tile-0 tile-2"`, so the first image spans both rows.
   */
  protected readonly areas = computed(() => mosaicAreas(this.tiles().length));
  /**
   * The template can only reach members of the class, so the imported function is exposed here.
   */
  protected readonly tileArea = tileArea;
}
