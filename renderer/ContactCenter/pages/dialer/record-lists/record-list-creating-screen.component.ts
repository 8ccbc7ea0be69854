/*
 * Lets the user provide a file and passes it on together with the list that it should replace, if
 * there is one. `showFileUpload` remembers that list and opens the file dialog, and
 * `uploadChosenFile` adds it to the file once the user has chosen one. The two calls are separate
 * because the user may take any time in the dialog or close it. The class shows the limits for
 * size and records but doesn't check the file against them.
 */
import { booleanAttribute, Component, inject, input, output, viewChild } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { MAX_SIZE_MB, MAX_TOTAL_CSV_RECORDS } from '@data/record-lists/record-list.model';
import { BlockWrapperComponent } from '@ui-kit/files/block-wrapper.component';
import { FileChooserComponent } from '@ui-kit/files/file-chooser.component';
import { FileDropZoneComponent } from '@ui-kit/files/file-drop-zone.component';
import { FileRequirementsComponent } from '@ui-kit/files/file-requirements.component';
import { PanelLoaderComponent } from '@ui-kit/loaders/panel-loader.component';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';
import type { ChosenFile, Replacement } from './record-list-upload.model';

/** Lets the user drop or choose a file with the people to call. */
@Component({
  selector: 'app-record-list-creating-screen',
  imports: [
    BlockWrapperComponent,
    FileChooserComponent,
    FileDropZoneComponent,
    FileRequirementsComponent,
    PanelLoaderComponent,
  ],
  templateUrl: './record-list-creating-screen.component.html',
  styleUrl: './record-list-creating-screen.component.scss',
})
export class RecordListCreatingScreenComponent {
  readonly isEmpty = input(false, { transform: booleanAttribute });
  readonly dragError = input(false, { transform: booleanAttribute });
  readonly isImportingProgress = input(false, { transform: booleanAttribute });
  readonly extensions = input.required<readonly string[]>();

  readonly dragFile = output<string[] | null>();
  readonly upload = output<ChosenFile>();
  readonly cancelUpload = output();

  private readonly analytics = inject(CampaignsPageAnalytics);
  private readonly chooser = viewChild(FileChooserComponent);

  /**
   * Read once, when the screen is created. A later change of the permission shows only after the
   * screen is created again.
   */
  protected readonly mayEditLists = inject(AutodialerAccessControlService).mayEditLists();
  /**
   * The version in the query makes the browser fetch the template again after a new build instead
   * of reusing a cached copy. Without a build id the current time is used, so each new screen gets
   * its own URL.
   */
  protected readonly templateUrl = `assets/misc/record-list-template.csv?v=${inject(WINDOW).BUILD_ID ?? Date.now()}`;
  protected readonly maxSize = `${MAX_SIZE_MB} MB`;
  protected readonly maxRecords = formatThousands(MAX_TOTAL_CSV_RECORDS);
  /**
   * Field initializers run from top to bottom, so `maxSize` has to be declared above this list.
   */
  protected readonly requirements = [
    'Download the template to ensure the correct format or upload your file using the mapping feature',
    'We recommend using UTF-8 encoding for best results',
    `The maximum file size is ${this.maxSize}`,
    'For files larger than 15 MB, the upload process may take up to 5-7 minutes',
    'At least one phone number is required per record',
  ];
  /** Set if the file dialog was opened with "Replace". */
  private replacement?: Replacement;

  showFileUpload(replacement?: Replacement): void {
    // Assigned on each call, even when undefined. That way, a "Replace" whose dialog was closed
    // without a file doesn't affect a later "Add more".
    this.replacement = replacement;
    // Does nothing if the template isn't rendering a file chooser at the moment.
    this.chooser()?.open();
  }

  protected uploadChosenFile(file: File): void {
    this.upload.emit({ file, replacement: this.replacement });
  }

  /**
   * Only records the download for analytics and doesn't start it.
   */
  protected trackTemplateDownload(): void {
    this.analytics.sendDownloadTemplateRecordListEvent();
  }

  protected cancel(): void {
    // The parent handles this synchronously and may remove the screen. The analytics event is
    // still sent, because it belongs to the same call.
    this.cancelUpload.emit();
    this.analytics.sendCancelUploadRecordListEvent();
  }
}
