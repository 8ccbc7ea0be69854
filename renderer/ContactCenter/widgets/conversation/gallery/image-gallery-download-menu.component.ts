/*
 * Offers to download the visible image or, if there are several, all of them. It only emits the
 * choice; the parent has to carry out the download.
 */
import { Component, input, output } from '@angular/core';
import { MatMenuItem } from '@angular/material/menu';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DownloadOption } from './gallery.model';

/**
 * The tooltip is on the surrounding `div`, because disabled buttons don't react to the mouse and
 * couldn't show the reason.
 */
@Component({
  selector: 'app-image-gallery-download-menu',
  imports: [MatMenuItem, TooltipDirective],
  template: `
    <div
      appTooltipVariant="error"
      [appTooltip]="downloadError()"
      [appTooltipDisabled]="!downloadError()"
    >
      <button
        mat-menu-item
        [disabled]="!!downloadError()"
        (click)="download.emit(DownloadOption.This)"
      >
        Download this image
      </button>
      @if (count() > 1) {
        <button
          mat-menu-item
          [disabled]="!!downloadError()"
          (click)="download.emit(DownloadOption.All)"
        >
          Download all {{ count() }} images
        </button>
      }
    </div>
  `,
})
export class ImageGalleryDownloadMenuComponent {
  readonly count = input.required<number>();
  /** If set, downloads are disabled, and this text is shown as the reason. */
  readonly downloadError = input<string>();
  readonly download = output<DownloadOption>();

  /**
   * Templates can access only members of the class, so the constant is repeated here.
   */
  protected readonly DownloadOption = DownloadOption;
}
