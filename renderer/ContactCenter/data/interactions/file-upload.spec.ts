/*
 * Checks that added files are kept per interaction id, filtered by accepted extension, and
 * readable through a blob URL until they are removed. A read that is still running must follow its
 * interaction when the store names a successor id.
 */
import { TestBed } from '@angular/core/testing';
import { FileUploadService } from './file-upload.service';
import { InteractionsStore } from './interactions.store';

it("keeps the files of each interaction, and removes those that its number can't send", async () => {
  const service = TestBed.inject(FileUploadService);
  const counts: number[] = [];
  service.selectCachedFiles('1').subscribe((cache) => counts.push(cache?.files.length ?? 0));
  for (const name of ['a.PDF', 'b.png', 'c.exe']) {
    await service.addContactCacheFileById('1', new File(['a'], name), ['pdf', 'png']);
  }
  await service.addContactCacheFileById('2', new File(['a'], 'd.pdf'), ['pdf']);
  const [pdf] = service.getContactCache('1')?.files ?? [];
  expect(await (await fetch(pdf?.blobUrl ?? '')).text()).toBe('a');

  service.removeUnacceptedFilesFromCache(['png']);
  expect(service.getContactCache('1')?.files.map(({ name }) => name)).toEqual(['b.png']);
  expect(service.getContactCache('2')).toBeUndefined();
  // The URL was read before the removal, so this proves that dropping a file also revokes its blob
  // URL.
  await expect(fetch(pdf?.blobUrl ?? '')).rejects.toThrow();
  service.removeContactCacheFileById('1', 0);
  // Starts at 0 because there is no cache yet. The rejected `c.exe` and the file of interaction 2
  // cause no emission.
  expect(counts).toEqual([0, 1, 2, 1, 0]);
});

it('attaches a slowly read file to the contact that has replaced the phone number', async () => {
  const service = TestBed.inject(FileUploadService);
  // Holds the read open, so that the successor is set while `adding` is still pending.
  const content = Promise.withResolvers<ArrayBuffer>();
  const file = Object.assign(new File([], 'a.pdf'), { arrayBuffer: () => content.promise });
  const adding = service.addContactCacheFileById('number', file, ['pdf']);
  TestBed.inject(InteractionsStore).setSuccessor('number', 'contact');
  expect(['number', 'contact'].filter((id) => service.isReadingFile(id))).toEqual(['contact']);
  content.resolve(new ArrayBuffer(3));
  await adding;
  expect(service.isReadingFile('contact')).toBe(false);
  expect(service.getContactCache('contact')?.files).toMatchObject([{ name: 'a.pdf' }]);
});
