/*
 * Tests the shared import flow of `ListImporter` through a minimal subclass whose uploads are
 * answered by hand. A test starts an import, pushes a result into the pending request with
 * `answer`, and then checks the toasts, the modal questions, the finished jobs and the warning on
 * closing the page. The modal service and toast store are real, while window unloading is faked.
 * Steps that pass through a question or a list lookup resolve asynchronously and need
 * `vi.waitFor`; the others can be checked at once.
 */
import { Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { fake } from '@core/testing/fake';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsStore } from '@core/toasts/toast-notifications.store';
import type { ListUploadResult } from '@data/list-files/list-import.model';
import { ModalService } from '@ui-kit/modal/modal.service';
import { Subject } from 'rxjs';
import { ListImporter, type ListImportJob } from './list-importer';

/**
 * The decorator lets `TestBed.inject` create the class although `setUp` lists no provider for it.
 */
@Service()
class TestImporter extends ListImporter<ListImportJob> {
  /**
   * One entry per upload that was really started, in order, so its length shows whether a question
   * held an upload back or let it through.
   */
  readonly sent: { job: ListImportJob; breakOnLinesLimit: boolean; answer: Subject<unknown> }[] =
    [];
  readonly finished: ListImportJob[] = [];
  /**
   * With `isUncertain` false, `run` skips the lookup and calls `send` synchronously, which is why
   * most tests can read `sent` right after `import`. `findGrownList` matters only once a test
   * makes `isUncertain` return true.
   */
  readonly lists = { isUncertain: () => false, findGrownList: vi.fn() };
  protected readonly unloadKey = 'test';
  protected readonly events = { limitShown: () => {} };
  protected readonly texts = {
    empty: 'empty',
    alreadyInProgress: 'busy',
    limitedUnit: 'list',
    refused: 'refused',
    describeRejected: (wrong: number, imported: number) => `${wrong} rejected, ${imported} taken`,
  };

  /**
   * Returns a subject that stays open until the test emits, so the import remains in progress for
   * as long as needed. Its `observed` flag also reveals whether the importer is still subscribed.
   */
  protected send(job: ListImportJob, breakOnLinesLimit: boolean) {
    const answer = new Subject<ListUploadResult>();
    this.sent.push({ job, breakOnLinesLimit, answer: answer as Subject<unknown> });
    return answer;
  }
  /**
   * Records the job, so the tests can tell an import that counts as successful from one that only
   * showed a message.
   */
  protected override handleSuccess(job: ListImportJob): void {
    this.finished.push(job);
  }
}

const job: ListImportJob = { operation: 'replace', listId: 'a', file: new File([], 'a.csv') };
const uploaded = 'CSV file uploaded successfully';
const unanswered = expect.stringContaining('check the list before you try again');
const outOfLinesLimit = { linesLimit: 50_000 };
const resultingFile = { blob: new Blob(), name: 'a', mimeType: '' };

/**
 * The fake has to be configured before the importer is injected, because the importer takes its
 * `WindowUnloadController` while it is being constructed.
 */
function setUp() {
  const unfinishedWork = new Map<string, boolean>();
  const updateBeforeUnloadValue = (name: string, isUnfinished: boolean) =>
    void unfinishedWork.set(name, isUnfinished);
  TestBed.configureTestingModule({
    providers: [fake(WindowUnloadController, { updateBeforeUnloadValue })],
  });
  const importer = TestBed.inject(TestImporter);
  const modalService = TestBed.inject(ModalService);
  const questions: string[] = [];
  modalService.$modalChanged.subscribe(({ description }) => questions.push(description));
  return {
    importer,
    modalService,
    questions,
    // The map holds one flag per unload key, and a single true flag keeps the page open. This is
    // what lets two importers be observed together.
    isPageKept: () => [...unfinishedWork.values()].includes(true),
    // Answers the latest upload, starting from a failure with nothing imported, so a test names
    // only what differs. `answer({})` therefore means a failure without an `errors` object, which
    // isn't the same as `errors: {}`.
    answer: (result: object) =>
      importer.sent.at(-1)?.answer.next({ success: false, importedAmount: 0, ...result }),
    toasts: () =>
      TestBed.inject(ToastNotificationsStore)
        .getAll()
        .map(({ message }) => message),
  };
}

// The first upload is sent with `breakOnLinesLimit` true and is answered with the limit of 50,000,
// which leads to the question. Agreeing starts a second run with that limit accepted, so the flag
// becomes false. When the limit comes back again, the importer shows an error instead of asking a
// second time.
it('imports only the first records of a file that is too long, after asking once', async () => {
  const { importer, modalService, questions, isPageKept, answer, toasts } = setUp();
  importer.import(job);
  expect([importer.isImporting(), isPageKept()]).toEqual([true, true]);
  answer({ errors: { outOfLinesLimit } });
  expect([importer.isImporting(), isPageKept()]).toEqual([false, false]);
  expect(questions).toEqual([expect.stringContaining('limit of 50,000 records per list')]);

  modalService.confirmModal('confirmed');
  // The answer to the modal arrives through a promise, so the second upload starts only after the
  // current code has yielded.
  await vi.waitFor(() => expect(importer.sent).toHaveLength(2));
  expect(importer.sent[1]).toMatchObject({ job, breakOnLinesLimit: false });
  expect([importer.isImporting(), isPageKept()]).toEqual([true, true]);
  answer({ errors: { outOfLinesLimit } });
  expect(questions).toHaveLength(1);
  expect(toasts()).toEqual([expect.stringContaining('limit of 50,000 records per list has been')]);
});

// An addition has its own wording, because how many records fit depends on what the list already
// holds. After the partial import, the 10 imported records are reported in a warning that takes
// the place of the usual success toast.
it('warns before and after an addition if only a part of the file fits', async () => {
  const { importer, modalService, questions, answer, toasts } = setUp();
  importer.import({ ...job, operation: 'append' });
  answer({ errors: { outOfLinesLimit } });
  expect(questions).toEqual([expect.stringContaining('Only the records that\nstill fit will be')]);
  modalService.confirmModal('confirmed');
  await vi.waitFor(() => expect(importer.sent).toHaveLength(2));
  answer({ success: true, importedAmount: 10 });
  expect(toasts()).toEqual([
    expect.stringContaining('Records imported: 10. The rest were skipped'),
  ]);
});

// Goes through the three outcomes for a file whose earlier upload is in doubt: no grown list is
// found, so it is sent without a question; the user declines, so the earlier import is accepted as
// done; the user agrees, so it is sent again.
it('asks before it repeats an unanswered import whose records are already in the list', async () => {
  const { importer, modalService, questions } = setUp();
  vi.spyOn(importer.lists, 'isUncertain').mockReturnValue(true);
  const grown = { id: 'a', name: 'a', linesBefore: 170, lines: 340 };
  // The first lookup finds nothing and each later one finds the list grown from 170 to 340 lines,
  // so the first import goes through silently and the next two ask.
  importer.lists.findGrownList.mockResolvedValueOnce(undefined).mockResolvedValue(grown);
  importer.import(job);
  await vi.waitFor(() => expect(importer.sent).toHaveLength(1));
  expect(questions).toEqual([]);

  importer.import(job);
  await vi.waitFor(() => expect(questions).toHaveLength(1));
  expect(questions[0]).toContain('the list grew from 170 to 340');
  modalService.confirmModal('cancelled');
  // The records are already in the list.
  await vi.waitFor(() => expect(importer.finished).toEqual([job]));
  // Still one upload: declining reported the job as finished without sending the file again.
  expect(importer.sent).toHaveLength(1);

  importer.import(job);
  await vi.waitFor(() => expect(questions).toHaveLength(2));
  modalService.confirmModal('confirmed');
  await vi.waitFor(() => expect(importer.sent).toHaveLength(2));
});

// Cancelling unsubscribes from the pending request, which is how `send` is told to abort. The same
// teardown clears the running state and the warning on closing the page.
it('aborts the request when it is cancelled', () => {
  const { importer, isPageKept } = setUp();
  importer.import(job);
  importer.cancel();
  expect(importer.sent[0]?.answer.observed).toBe(false);
  expect([importer.isImporting(), isPageKept()]).toEqual([false, false]);
});

it('keeps the page open for a long import while a later editor finishes a short one', () => {
  const { importer, isPageKept, answer } = setUp();
  importer.import(job);
  // Built with `new` because `TestBed.inject` would return the existing instance. The injection
  // context is needed since the base class calls `inject` in its field initializers.
  const laterImporter = TestBed.runInInjectionContext(() => new TestImporter());
  laterImporter.import(job);
  laterImporter.cancel();
  // Both importers share the unload key 'test', but the base class appends a separate id to each.
  // Cancelling the later one clears only its own flag, so the first import still keeps the page
  // open.
  expect(isPageKept()).toBe(true);
  answer({ success: true, importedAmount: 3 });
  expect(isPageKept()).toBe(false);
});

// Each row gives a name, the fields that differ from a plain failure, the expected toasts in
// order, and how often `handleSuccess` runs. With 3 imported and 2 rejected rows, the rejection is
// reported first and the success second, and the job counts as finished. With 0 imported, only the
// rejection is shown.
it.each<[string, object, string[], number]>([
  ['a success', { success: true, importedAmount: 3 }, [uploaded], 1],
  [
    'some rejected rows',
    { importedAmount: 3, errors: { partlyImported: { wrongAmount: 2, resultingFile } } },
    ['2 rejected, 3 taken', uploaded],
    1,
  ],
  [
    'only rejected rows',
    { errors: { notImported: { wrongAmount: 2, resultingFile, isEmpty: false } } },
    ['2 rejected, 0 taken'],
    0,
  ],
  [
    'an empty file',
    { errors: { notImported: { wrongAmount: 0, resultingFile, isEmpty: true } } },
    ['empty'],
    0,
  ],
  [
    'a list that a colleague has deleted',
    { errors: { changedMeanwhile: 'deleted' } },
    [
      'No records were imported because this list no longer exists. Upload your file to a new list instead.',
    ],
    0,
  ],
  [
    'a refusal with its reason',
    { errors: { refused: 'A column is missing' } },
    ['No records were imported: A column is missing'],
    0,
  ],
  ['a busy list', { errors: { alreadyInProgress: true } }, ['busy'], 0],
  [
    'a list too many',
    { errors: { outOfListsLimit: { listsLimit: 100 } } },
    ['The limit of 100 record lists has been reached'],
    0,
  ],
  ['a refusal without a reason', {}, ['refused'], 0],
  ['a service that is down', { errors: { unanswered: true } }, [unanswered], 0],
  [
    'a file that was edited after it was chosen',
    { errors: { fileChanged: true } },
    [expect.stringContaining('choose it again')],
    0,
  ],
  ['an unknown failure', { errors: {} }, [NotificationTexts.error], 0],
])('reports %s', (_, result, messages, finished) => {
  const { importer, answer, toasts } = setUp();
  importer.import(job);
  // No waiting is needed: the file isn't in doubt and no row reports a line limit, so the result
  // is processed synchronously.
  answer(result);
  expect(toasts()).toEqual(messages);
  expect(importer.finished).toHaveLength(finished);
});
