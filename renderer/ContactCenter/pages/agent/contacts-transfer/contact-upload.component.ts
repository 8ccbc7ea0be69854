import { Component, inject, input, output } from '@angular/core';
import { FileChooserComponent } from '@ui-kit/files/file-chooser.component';
import { FileDropZoneComponent } from '@ui-kit/files/file-drop-zone.component';
import { FileRequirementsComponent } from '@ui-kit/files/file-requirements.component';
import { ClientAnalyticsService } from '@widgets/contact-card/client-analytics.service';

/** Drop zone for importing clients from a file. The user can also choose the file in a dialog. */
@Component({
  selector: 'app-contact-upload',
  imports: [FileChooserComponent, FileDropZoneComponent, FileRequirementsComponent],
  templateUrl: './contact-upload.component.html',
  styleUrl: './contact-upload.component.scss',
})
export class ContactUploadComponent {
  private readonly analytics = inject(ClientAnalyticsService);

  readonly isEmpty = input(false);
  readonly acceptedExtentions = input<readonly string[]>([]);
  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  readonly upload = output<File>();

  protected readonly requirements = [
    'Download the template to ensure the correct format;',
    'We recommend using UTF-8 encoding for best results;',
    'The maximum file size is 10 MB;',
    'The total number of clients in the account must not exceed 9,999.',
  ];

  protected takeDropped(file: File): void {
    this.analytics.sendEvent('Upload_Contacts_Drop');
    this.upload.emit(file);
  }

  protected chooseFile(chooser: FileChooserComponent, button: HTMLElement): void {
    button.blur();
    this.analytics.sendEvent('Upload_Contacts');
    chooser.open();
  }

  protected reportTemplate(): void {
    this.analytics.sendEvent('Download_Template');
  }
}
