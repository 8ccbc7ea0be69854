/*
 * Renders one attachment as a button with a file icon, the file name and a download mark that
 * appears on hover or keyboard focus. The attachment comes in through an input, from which the
 * template takes the name and size. A click runs `download`, which sends an analytics event and
 * then navigates to the file's URL. The component keeps no state of its own.
 */
import { Component, inject, input } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { navigateToUrl } from '@core/utils/navigate-to-url';
import type { CommunicationAttachment } from '@data/communications/communication-item.model';
import { FileIconComponent } from '@ui-kit/files/file-icon.component';
import { IconDownloadComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A file attached to a message. Clicking it downloads the file. */
@Component({
  selector: 'app-attachment-file',
  imports: [FileIconComponent, IconDownloadComponent, TooltipDirective],
  template: `
    <button type="button" appTooltip="Download" (click)="download()">
      <span class="tile">
        <app-file-icon
          [fileName]="attachment().fileName"
          [sizeBytes]="attachment().fileSizeBytes"
        />
        <span class="download"><app-icon-download /></span>
      </span>
      <span class="name">{{ attachment().fileName }}</span>
    </button>
  `,
  styles: `
    :host {
      display: block;
      max-width: 100%;
    }
    button {
      display: flex;
      gap: var(--space-m);
      align-items: center;
      width: 320px;
      max-width: 100%;
      padding: var(--space-s);
      border: 1px solid var(--border);
      border-radius: var(--radius-m);
      background: var(--surface);
      transition: border-color var(--animation-duration);

      &:hover {
        border-color: var(--border-strong);
      }
    }
    .tile {
      position: relative;
    }
    .download {
      position: absolute;
      inset: 0;
      display: flex;
      align-items: center;
      justify-content: center;
      border-radius: var(--radius-s);
      color: var(--color-primary-100);
      background: var(--color-primary-220-80);
      fill: currentColor;
      opacity: 0;
      transition: opacity var(--animation-duration);

      > * {
        width: 24px;
        height: 24px;
      }
      button:is(:hover, :focus-visible) & {
        opacity: 1;
      }
    }
    .name {
      display: -webkit-box;
      overflow: hidden;
      overflow-wrap: anywhere;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }
  `,
})
export class AttachmentFileComponent {
  /**
   * Read afresh on each use, so replacing the attachment changes the tile and the target of the
   * next click together.
   */
  readonly attachment = input.required<CommunicationAttachment>();

  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected download(): void {
    // Sent before navigating, so an error during navigation can't suppress the event. The screen's
    // value is read at the time of the click.
    this.analyticsService.sendEvent('Download', this.analyticsScreen.value);
    // The URL is passed on unchanged, and `isExpired` isn't checked here. `getFiles` leaves
    // expired files out of the list it returns.
    navigateToUrl(this.attachment().fileUrl);
  }
}
