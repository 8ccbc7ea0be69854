/*
 * Checks the drag-and-drop directive with synthetic events on a small host component. The host
 * records both outputs in one array, so the final comparison also covers their order.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type DroppedFile, DragNDropFileDirective } from './drag-n-drop-file.directive';

@Component({
  imports: [DragNDropFileDirective],
  template: `<div
    appDragNDropFile
    (dragOver)="events.push($event)"
    (files)="events.push(names($event))"
  ></div>`,
})
class ZoneComponent {
  readonly events: unknown[] = [];
  /**
   * Reduces the files to their names, because the object URLs differ in each run.
   */
  names(files: DroppedFile[]): string[] {
    return files.map(({ file }) => file.name);
  }
}

it('emits the types of dragged files, and the files that are dropped', () => {
  const fixture = TestBed.createComponent(ZoneComponent);
  fixture.detectChanges();
  const zone = fixture.nativeElement.querySelector('div');
  const dataTransfer = new DataTransfer();
  // This item has the kind `string`, so its type must be missing from the emitted types.
  dataTransfer.items.add('a text selection', 'text/plain');
  dataTransfer.items.add(new File(['a'], 'clients.csv', { type: 'text/csv' }));
  dataTransfer.items.add(new File(['b'], 'more.csv', { type: 'text/csv' }));
  const send = (type: string, data: DataTransfer) =>
    zone.dispatchEvent(new DragEvent(type, { dataTransfer: data, cancelable: true }));

  expect(send('dragover', dataTransfer)).toBe(false); // The browser must not open the file
  send('drop', dataTransfer);
  // A drop without files still ends the drag with null, but emits no file list.
  send('drop', new DataTransfer());
  expect(fixture.componentInstance.events).toEqual([
    ['text/csv', 'text/csv'],
    null,
    ['clients.csv', 'more.csv'],
    null,
  ]);
});
