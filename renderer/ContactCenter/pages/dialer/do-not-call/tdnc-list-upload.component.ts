/*
 * Shows the state of the do-not-call page in which no list exists yet: a drop zone with an Upload
 * button, or a loader while an import runs. It holds no state and uploads nothing itself. Inputs
 * decide what is drawn, and each user action goes out as an output for the parent to handle. A
 * dropped file leaves through `upload`, while the button leaves through `uploadClick` without a
 * file, so the parent has to obtain one.
 */
import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { BlockWrapperComponent } from '@ui-kit/files/block-wrapper.component';
import { FileDropZoneComponent } from '@ui-kit/files/file-drop-zone.component';
import { FileRequirementsComponent } from '@ui-kit/files/file-requirements.component';
import { PanelLoaderComponent } from '@ui-kit/loaders/panel-loader.component';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';

/** Lets the user create the do-not-call list by uploading a file. */
@Component({
  selector: 'app-tdnc-list-upload',
  imports: [
    BlockWrapperComponent,
    FileDropZoneComponent,
    FileRequirementsComponent,
    PanelLoaderComponent,
  ],
  template: `
    @if (isImportingProgress()) {
      <app-panel-loader
        message="Importing DNC list"
        enableCancel
        (canceled)="cancelUpload.emit()"
      />
    } @else {
      <app-file-drop-zone
        #zone="dropZone"
        (dragFile)="dragFile.emit($event)"
        (dropped)="upload.emit($event)"
      >
        <app-block-wrapper
          hideCloseButton
          [active]="zone.isDragging()"
          [error]="zone.isDragging() && dragError()"
        >
          <div class="content">
            <span class="texts">
              <strong>{{
                zone.isDragging() ? 'Drop your files here' : 'There is no DNC list yet'
              }}</strong>
              <small>
                <a download href="assets/misc/dnc-template.csv" (click)="trackTemplateDownload()"
                  >Download template</a
                >
                <app-file-requirements [texts]="requirements" />
              </small>
            </span>
            <button
              #button
              type="button"
              class="secondary"
              (click)="button.blur(); uploadClick.emit()"
            >
              Upload
            </button>
          </div>
        </app-block-wrapper>
      </app-file-drop-zone>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    app-block-wrapper {
      flex: 1;
      min-width: 0;
    }
    .content {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-m);
      padding: var(--space-s) var(--space-m);
    }
    .texts {
      display: grid;
    }
    small {
      display: flex;
      align-items: center;
      gap: var(--space-xs);
      font: var(--text-small);
    }
    app-panel-loader {
      border-radius: var(--radius-m);
    }
  `,
})
export class TdncListUploadComponent {
  /**
   * Has an effect only while a drag is over the zone, because the template combines it with
   * `zone.isDragging()`. A stale true value therefore shows no error after the drag ends.
   */
  readonly dragError = input(false, { transform: booleanAttribute });
  /**
   * While true, the drop zone is not rendered at all, so no second file can be dropped or chosen
   * here until the import ends or is cancelled.
   */
  readonly isImportingProgress = input(false, { transform: booleanAttribute });

  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  readonly upload = output<File>();
  readonly uploadClick = output();
  readonly cancelUpload = output();

  private readonly analytics = inject(CampaignsPageAnalytics);

  /**
   * Display text only; nothing in this component enforces it. The 10 MB figure has to be kept in
   * step by hand with `maxSizeBytes` in tdnc.component.ts.
   */
  protected readonly requirements = [
    'Download the template to ensure the correct format;',
    'We recommend using UTF-8 encoding for best results;',
    'The maximum file size is 10 MB;',
    'You can upload up to 9,999 contacts in a single file;',
    'There can be a maximum of 100,000 records in your DNC list.',
  ];

  /**
   * Runs beside the link's own download and doesn't prevent it, so the file is fetched whatever
   * happens to the analytics event.
   */
  protected trackTemplateDownload(): void {
    this.analytics.sendDownloadTemplateTDNCEvent();
  }
}
