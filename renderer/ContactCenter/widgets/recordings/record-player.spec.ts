/*
 * Tests the list rows and the controllers together, with a real audio element and fakes for the
 * backend, the query and the toasts. Each test calls `setUp` before it injects or renders
 * anything, because `TestBed` can't be configured after its first injection. Rows and tests then
 * share one `RecordPlayerController`, so a click in a row can be checked on the controller and the
 * other way round.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { BehaviorSubject, map } from 'rxjs';
import { CallRecordComponent } from './call-record.component';
import { PlayerController } from './player.controller';
import { RecordPlayerController } from './record-player.controller';
import { RecordPlayingState } from './record-player.model';

/**
 * A WAV file with one second of silence, created here so that the tests don't have to load a file.
 */
const sound = (() => {
  // With one channel of 8 bits, a sample is one byte, so 8000 is both the sample rate and the
  // number of bytes in one second. The file is 44 header bytes plus 8000, or 8044 in all.
  const rate = 8000;
  const file = new DataView(new ArrayBuffer(44 + rate));
  const write = (at: number, text: string) =>
    [...text].forEach((letter, index) => file.setUint8(at + index, letter.charCodeAt(0)));
  write(0, 'RIFF');
  // Counts the bytes after this field: 8044 - 8 = 8036. The argument `true` selects little-endian
  // order, which WAV requires.
  file.setUint32(4, 36 + rate, true);
  write(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  file.setUint16(20, 1, true); // PCM
  file.setUint16(22, 1, true); // one channel
  file.setUint32(24, rate, true);
  file.setUint32(28, rate, true);
  // Bytes per sample frame: 1 channel × 8 bits / 8 = 1. This is also why the byte rate above
  // equals the sample rate.
  file.setUint16(32, 1, true);
  file.setUint16(34, 8, true); // bits
  write(36, 'data');
  file.setUint32(40, rate, true);
  // Samples of 8 bits are unsigned, so silence is the midpoint 128, not 0.
  new Uint8Array(file.buffer, 44).fill(128);
  return URL.createObjectURL(new Blob([file.buffer], { type: 'audio/wav' }));
})();

/**
 * The fragment gives each record its own URL for the same sound. `isPlaying` also matches by URL,
 * so with a shared one both rows would count as being in the player.
 */
const createRecord = (requestGuid: string, url = `${sound}#${requestGuid}`) => ({
  requestGuid,
  url,
  phone: '+15550100001',
  date: '2026-03-01T10:00:00Z',
  duration: 1,
  isVoicemail: true,
});
const first = createRecord('first');
const second = createRecord('second');

function setUp({ accessChecksRequired = false } = {}) {
  // Links the two fakes: `updateRequestAccessState` writes the blocked guids, and
  // `selectRequestBlocked` reads them, as `checkAccess` expects before and after its request.
  const blocked$ = new BehaviorSubject<readonly string[]>([]);
  const communicationsService = {
    deleteRequestRecord: vi.fn(async (_requestGuid: string) => true),
    updateRequestAccessState: vi.fn(async (requestGuid: string) => {
      // The guid decides the outcome: "broken" fails the request, "refused" becomes blocked, and
      // other guids keep their access.
      if (requestGuid === 'broken') throw new Error('offline');
      if (requestGuid === 'refused') blocked$.next([requestGuid]);
    }),
  };
  const toast = { openDefaultError: vi.fn(), openDefaultAccessError: vi.fn() };
  const communicationsQuery = {
    select: () => new BehaviorSubject(accessChecksRequired),
    selectRequestBlocked: (guid: string) => blocked$.pipe(map((guids) => guids.includes(guid))),
  };
  TestBed.configureTestingModule({
    providers: [
      fake(CommunicationsService, communicationsService),
      { provide: CommunicationsQuery, useValue: communicationsQuery },
      fake(ToastNotificationsService, toast),
    ],
  });
  return { ...communicationsService, toast, controller: TestBed.inject(RecordPlayerController) };
}

// The audio element isn't part of a fixture, so destroying the components wouldn't silence it.
afterEach(() => TestBed.inject(RecordPlayerController).stop());

@Component({
  imports: [CallRecordComponent],
  template: `
    <app-call-record [data]="first" [isNew]="true" (voicemailDeleted)="deleted.push('first')" />
    <app-call-record [data]="second" (voicemailDeleted)="deleted.push('second')" />
  `,
})
class RowsComponent {
  readonly first = first;
  readonly second = second;
  readonly deleted: string[] = [];
}

it('plays only one record at a time, and continues a paused one from its position', async () => {
  const { controller } = setUp();
  const fixture = TestBed.createComponent(RowsComponent);
  const readButtons = async () => {
    // The labels follow signals, so they are up to date only after change detection has run.
    await fixture.whenStable();
    const buttons = fixture.nativeElement.querySelectorAll('button.play');
    return [...buttons].map((button: HTMLElement) => button.ariaLabel);
  };
  const press = (row: number) => fixture.nativeElement.querySelectorAll('button.play')[row].click();
  expect(await readButtons()).toEqual(['Play', 'Play']);
  expect(fixture.nativeElement.querySelectorAll('.new')).toHaveLength(1);
  press(0);
  expect(await readButtons()).toEqual(['Pause', 'Play']);
  expect(fixture.nativeElement.querySelectorAll('.new')).toHaveLength(0);
  press(1);
  expect(await readButtons()).toEqual(['Play', 'Pause']);
  // Moves away from 0 so that the last assertion can tell resuming from restarting: `initPlay`
  // would begin at 0 again. Playback may advance meanwhile, hence "at least 0.5".
  controller.seekTo(0.5);
  press(1);
  expect(await readButtons()).toEqual(['Play', 'Play']);
  press(1);
  expect(await readButtons()).toEqual(['Play', 'Pause']);
  expect(controller.playerData$.value.currentTime).toBeGreaterThanOrEqual(0.5);
});

it('returns to the beginning at the end of a record, so that it can be played again', async () => {
  const { controller } = setUp();
  // The record's own duration is 0, so the 1 expected below must come from the audio element.
  controller.initPlay({ ...first, number: '', duration: 0 });
  await expect.poll(() => controller.playerData$.value.duration).toBe(1);
  // Waits for the pause first, because `currentTime` is also 0 before playback begins. The state
  // is Paused, not Stopped, as the recording stays in the player.
  await expect.poll(() => controller.playingState$.value).toBe(RecordPlayingState.Paused);
  await expect.poll(() => controller.playerData$.value.currentTime).toBe(0);
  expect(controller.getCurrentState()).toMatchObject({ requestGuid: 'first' });
});

it('shows one error if a record cannot be played', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { controller, toast } = setUp();
  controller.initPlay({ ...first, number: '', url: 'data:audio/wav,broken' });
  await expect.poll(() => controller.playingState$.value).toBe(RecordPlayingState.Stopped);
  expect(controller.getCurrentState()).toBeNull();
  // Both the element's `error` event and the rejected `play()` can report the failure. Whichever
  // comes first empties the player, and the other is then ignored.
  expect(toast.openDefaultError).toHaveBeenCalledOnce();
});

it('reports a deletion only to its own row, and does not stop another record that is now playing', async () => {
  const { controller, deleteRequestRecord } = setUp();
  const fixture = TestBed.createComponent(RowsComponent);
  await fixture.whenStable();
  const { deleted } = fixture.componentInstance;
  // Holds the backend's answer back, so that the second record starts while the first is still
  // being deleted.
  const answer = Promise.withResolvers<boolean>();
  deleteRequestRecord.mockReturnValueOnce(answer.promise);
  controller.initPlay({ ...first, number: '' });
  const deletion = controller.deleteRecord();
  controller.initPlay({ ...second, number: '' });
  answer.resolve(true);
  expect(await deletion).toBe(true);
  expect(deleted).toEqual(['first']);
  expect(controller.getCurrentState()).toMatchObject({ requestGuid: 'second' });

  deleteRequestRecord.mockResolvedValueOnce(false);
  expect(await controller.deleteRecord()).toBe(false);
  expect(deleted).toEqual(['first']);
  expect(controller.getCurrentState()).toMatchObject({ requestGuid: 'second' });
});

it('checks access only after the rights have changed, and does nothing if the check fails', async () => {
  const untouched = setUp();
  // Even "refused" can be deleted here, because `checkAccess` returns true without a request while
  // no checks are required.
  expect(await TestBed.inject(PlayerController).deleteRecord('refused')).toBe(true);
  expect(untouched.updateRequestAccessState).not.toHaveBeenCalled();

  // Discards the services created above, so that `setUp` can configure the module again with
  // checks required.
  TestBed.resetTestingModule();
  const { deleteRequestRecord, updateRequestAccessState, toast } = setUp({
    accessChecksRequired: true,
  });
  const playerController = TestBed.inject(PlayerController);
  expect(await playerController.deleteRecord('allowed')).toBe(true);
  expect(await playerController.deleteRecord('refused')).toBe(false);
  // The guid is already blocked, so this call is denied without a request. That is why "refused"
  // appears once in the calls below although the toast was shown twice.
  expect(await playerController.deleteRecord('refused')).toBe(false);
  expect(toast.openDefaultAccessError).toHaveBeenCalledTimes(2);
  expect(await playerController.deleteRecord('broken')).toBe(false);
  // Still 2: a failed check returns false without claiming that access was denied.
  expect(toast.openDefaultAccessError).toHaveBeenCalledTimes(2);
  expect(deleteRequestRecord.mock.calls).toEqual([['allowed']]);
  expect(updateRequestAccessState.mock.calls).toEqual([['allowed'], ['refused'], ['broken']]);
});
