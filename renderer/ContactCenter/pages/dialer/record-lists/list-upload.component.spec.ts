/*
 * Drives the upload component in a browser with real clicks and file choices, while a mock stands
 * in for the parsing of files. `setUp` creates the component and returns helpers that act as the
 * user and then wait until the fixture is stable, so that the assertions see the rendered result.
 * The emitted requests are collected in an array, which the tests compare with what the user
 * confirmed. Each test calls `setUp` itself and so gets its own mock and its own array.
 */
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { ToastNotificationsStore } from '@core/toasts/toast-notifications.store';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import type { RecordListColumnMetadata } from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import { userEvent } from 'vitest/browser';
import { type Observable, of, throwError } from 'rxjs';
import { ListUploadComponent } from './list-upload.component';
import { RecordListMatching } from './record-list-matching';
import type { RecordListUploadRequest } from './record-list-upload.model';

/**
 * The column already has a field, so the tests can confirm the mapping at once without opening a
 * menu.
 */
const columns: RecordListColumnMetadata[] = [
  {
    clientColumnIndex: 0,
    clientColumnName: 'Mobile',
    clientColumnExample: '1512',
    mapToColumnCode: 'Phone1',
  },
];

async function setUp() {
  // Keeps the output quiet, because one test makes parsing fail on purpose.
  vi.spyOn(console, 'error').mockReturnValue();
  const parseRecords = vi.fn<(file: File) => Observable<RecordListColumnMetadata[]>>();
  // This stays the default answer. `mockReturnValueOnce` overrides it for a single call, after
  // which parsing succeeds again.
  parseRecords.mockReturnValue(of(columns));
  TestBed.configureTestingModule({
    providers: [
      RecordListMatching,
      fake(AnalyticsService, { sendEvent: () => {} }),
      fake(AutodialerAccessControlService, { mayEditLists: () => true }),
      fake(RecordListsController, { parseRecords }),
    ],
  });
  const fixture = TestBed.createComponent(ListUploadComponent);
  const requests: RecordListUploadRequest[] = [];
  // An output doesn't replay earlier values, so the subscription has to exist before the first
  // click.
  fixture.componentInstance.upload.subscribe((request) => requests.push(request));
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  return {
    fixture,
    parseRecords,
    requests,
    page,
    choose: async (name: string) => {
      // The content is arbitrary because `parseRecords` is mocked. The name matters, since its
      // extension is checked.
      await userEvent.upload(page.querySelector('input[type=file]')!, new File(['1'], name));
      await fixture.whenStable();
    },
    press: async (text: string) => {
      // The buttons are looked up on each press, because the component swaps whole screens between
      // presses.
      const buttons = [...page.querySelectorAll('button')];
      await userEvent.click(buttons.find(({ textContent }) => textContent?.trim() === text)!);
      await fixture.whenStable();
    },
  };
}

it('keeps the file and its columns when the next file can’t be read', async () => {
  const { choose, page, parseRecords, press, requests } = await setUp();
  await choose('people.csv');
  expect(page.textContent).toContain('Mobile');
  parseRecords.mockReturnValueOnce(throwError(() => new Error('down')));
  await choose('broken.csv');
  parseRecords.mockReturnValueOnce(of([]));
  await choose('empty.csv');
  // This file is rejected by its extension before it is parsed, so it needs no prepared answer.
  await choose('list.txt');
  expect(page.textContent).toContain('people.csv');
  const toasts = TestBed.inject(ToastNotificationsStore).getAll();
  expect(toasts.map(({ message }) => message)).toEqual([
    expect.stringContaining('Something went wrong'),
    "File doesn't contain any records",
    'Invalid file format. Please upload a CSV file',
  ]);
  // Confirming shows that the mapping has survived too, and not just the file name on the screen.
  await press('Confirm upload');
  expect(requests).toMatchObject([
    { file: { name: 'people.csv' }, matches: [{ columnIndex: 0, columnCode: 'Phone1' }] },
  ]);
});

it('replaces the list with the chosen file, or with the file that the user chooses instead', async () => {
  const { choose, fixture, press, requests } = await setUp();
  const replacement = { listId: 'a' };
  // Stops `showFileUpload` from opening a real file dialog, which the test couldn't close.
  const click = vi.spyOn(HTMLInputElement.prototype, 'click').mockReturnValue();
  fixture.componentInstance.showFileUpload(replacement);
  await choose('first.csv');
  // This file is chosen on the mapping screen, which has to carry over the replacement of the
  // first file.
  await choose('second.csv');
  await press('Confirm upload');
  // The user closes the file dialog without choosing a file, and then clicks "Add more" instead.
  fixture.componentInstance.showFileUpload(replacement);
  // This has to clear the replacement remembered by the abandoned dialog. Otherwise, `third.csv`
  // would replace list `a` instead of being added.
  await press('Add more');
  await choose('third.csv');
  await press('Confirm upload');
  // The spy sits on a prototype that all file inputs share, so it would affect later tests if it
  // stayed.
  click.mockRestore();
  expect(requests.map(({ file, replacement }) => [file.name, replacement])).toEqual([
    ['second.csv', replacement],
    ['third.csv', undefined],
  ]);
});

it('imports a file once after a double click', async () => {
  const { choose, page, requests } = await setUp();
  await choose('people.csv');
  const buttons = [...page.querySelectorAll('button')];
  // Nothing waits for rendering between the two clicks, so the second one can still reach the
  // button.
  await userEvent.dblClick(buttons.find(({ textContent }) => /Confirm/.test(textContent ?? ''))!);
  expect(requests).toHaveLength(1);
});
