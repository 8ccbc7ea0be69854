/*
 * Shows a file's icon, its name and a button that asks the parent to download it. The name passes
 * through the fileName pipe for display, while the tooltip carries it in full. The button is
 * hidden by opacity and not removed, so it can still receive keyboard focus, which makes it
 * visible just as hovering does.
 */
import { Component, input, output } from '@angular/core';
import { FileNamePipe } from '@core/utils/pipes/file-name.pipe';
import type { ReportAttachment } from '@data/reports/log-cells.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { FileIconComponent } from '@ui-kit/files/file-icon.component';
import { IconDownloadComponent } from '@ui-kit/icons/icons.component';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A file attached to a message, with a download button. */
@Component({
  selector: 'app-attachment-item',
  imports: [
    FileIconComponent,
    FileNamePipe,
    IconDownloadComponent,
    IconLabelDirective,
    TooltipDirective,
  ],
  template: `
    <app-file-icon
      colorsImages
      [fileName]="attachment().fileName"
      [sizeBytes]="attachment().size"
    />
    <button type="button" class="circle" appIconLabel="Download" (click)="download.emit()">
      <app-icon-download />
    </button>
    <span class="name" [appTooltip]="escapeHtml(attachment().fileName)">{{
      attachment().fileName | fileName: 20
    }}</span>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      gap: 4px;
      align-items: center;
      width: 96px;
      padding: 8px 0;
    }
    app-file-icon {
      width: 80px;
      height: 80px;
    }
    .name {
      max-width: 100%;
      font: var(--text-small);
      text-align: center;
      overflow-wrap: anywhere;
    }
    button {
      position: absolute;
      top: 0;
      right: 0;
      opacity: 0;
    }
    :host(:hover) button,
    button:focus-visible {
      opacity: 1;
    }
  `,
})
export class AttachmentItemComponent {
  readonly attachment = input.required<ReportAttachment>();
  /**
   * Carries no data, so the parent must know which attachment this item shows.
   */
  readonly download = output();

  /**
   * Templates can reach only members of the class, so the imported function is exposed here. It
   * escapes the name for the tooltip; the visible name needs no such call, because Angular inserts
   * interpolated values as text.
   */
  protected readonly escapeHtml = escapeHtml;
}
