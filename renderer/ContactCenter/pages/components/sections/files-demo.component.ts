/*
 * Shows file icons, attachments, requirements, framed blocks and a working drop zone. The same
 * names feed both the icons and the attachments, so each extension can be compared in the two
 * forms. A dropped file goes into a signal that displays its name, and its content isn't read
 * here.
 */
import { Component, signal } from '@angular/core';
import { BlockWrapperComponent } from '@ui-kit/files/block-wrapper.component';
import { FileAttachmentSComponent } from '@ui-kit/files/file-attachment-s.component';
import { FileDropZoneComponent } from '@ui-kit/files/file-drop-zone.component';
import { FileIconComponent } from '@ui-kit/files/file-icon.component';
import { FileRequirementsComponent } from '@ui-kit/files/file-requirements.component';

/**
 * Must have no duplicates, because the names made from it are the track keys of both loops.
 */
const extensions = ['txt', 'wav', 'docx', 'csv', 'pdf', 'zip', 'png', 'dwg'];

/**
 * The zone reference points to the directive or component exported as dropZone, and its isDragging
 * signal switches the text.
 */
@Component({
  selector: 'app-files-demo',
  imports: [
    BlockWrapperComponent,
    FileAttachmentSComponent,
    FileDropZoneComponent,
    FileIconComponent,
    FileRequirementsComponent,
  ],
  template: `
    <h2>Files</h2>
    <div class="demo-panel light">
      @for (name of names; track name) {
        <app-file-icon colorsImages [fileName]="name" [sizeBytes]="40_200" />
      }
      @for (name of names; track name) {
        <app-file-attachment-s [fileName]="name" />
      }
      <app-file-requirements [texts]="['CSV', 'Up to 10 MB']" />
    </div>
    <div class="demo-panel light blocks">
      <app-block-wrapper [autoHideCloseButton]="false"><p>At rest</p></app-block-wrapper>
      <app-block-wrapper active><p>Under a dragged file</p></app-block-wrapper>
      <app-block-wrapper error><p>With an error</p></app-block-wrapper>
      <app-file-drop-zone #zone="dropZone" (dropped)="droppedFile.set($event)">
        @if (zone.isDragging()) {
          <p>Release the file</p>
        } @else {
          <p>Drop a file here</p>
        }
        <p>{{ droppedFile()?.name }}</p>
      </app-file-drop-zone>
    </div>
  `,
  styles: `
    .blocks {
      display: grid;
      grid-template-columns: repeat(4, minmax(0, 1fr));
    }
    p {
      padding: 24px 16px;
    }
  `,
})
export class FilesDemoComponent {
  /**
   * Turns 'pdf' into 'Invoice 2041.pdf', for example.
   */
  protected readonly names = extensions.map((extension) => `Invoice 2041.${extension}`);
  /**
   * Null until the first drop, hence the optional access in the template.
   */
  protected readonly droppedFile = signal<File | null>(null);
}
