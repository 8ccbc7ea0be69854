import { Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuTrigger } from '@angular/material/menu';
import { extensionsText } from '@core/utils/file-utils.model';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { DragNDropFileDirective, type DroppedFile } from '@ui-kit/files/drag-n-drop-file.directive';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { map, merge, of, Subject, switchMap, timer } from 'rxjs';
import { ContactsAnalytics } from './contacts-analytics.service';

/** Events of a drag come more often than this as long as it goes on. */
const DRAG_END_MS = 500;

/** Takes a file with clients, dropped or chosen. */
@Component({
  selector: 'app-contact-upload',
  imports: [
    DragNDropFileDirective,
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    IconInfoComponent,
    MatMenu,
    MatMenuTrigger,
    PopupBodyDirective,
  ],
  templateUrl: './contact-upload.component.html',
  styleUrl: './contact-upload.component.scss',
})
export class ContactUploadComponent {
  private readonly analytics = inject(ContactsAnalytics);

  readonly isEmpty = input(false);
  readonly acceptedExtentions = input<readonly string[]>([]);
  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  readonly upload = output<File>();

  protected readonly accept = computed(() => extensionsText(this.acceptedExtentions()));
  private readonly drags = new Subject<boolean>();
  protected readonly isDragging = toSignal(
    this.drags.pipe(
      switchMap((isOn) =>
        isOn ? merge(of(true), timer(DRAG_END_MS).pipe(map(() => false))) : of(false),
      ),
    ),
    { initialValue: false },
  );

  protected reportDrag(types: string[] | null): void {
    this.drags.next(!!types?.length);
    this.dragFile.emit(types);
  }

  protected takeDropped([dropped]: DroppedFile[]): void {
    if (!dropped) return;
    this.analytics.send('Upload_Contacts_Drop');
    this.upload.emit(dropped.file);
  }

  protected chooseFile(input: HTMLInputElement, button: HTMLElement): void {
    button.blur();
    this.analytics.send('Upload_Contacts');
    input.click();
  }

  protected takeChosen(input: HTMLInputElement): void {
    const [file] = input.files ?? [];
    if (file) this.upload.emit(file);
    input.value = ''; // or the same file could not be chosen again
  }

  protected reportTemplate(): void {
    this.analytics.send('Download_Template');
  }
}
