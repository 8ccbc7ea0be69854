/*
 * Checks how files are saved or opened, without real downloads or requests. Spies record each
 * clicked link in `saved` and each new window in `opened`, and Angular's testing controller
 * answers the HTTP requests. Both arrays are shared by the tests and emptied before each one.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { REQUIRES_AUTH } from '@core/auth/requires-auth.model';
import { FileLoader } from './file-loader.service';

const saved: { href: string; download: string | null }[] = [];
const opened: unknown[][] = [];

beforeEach(() => {
  saved.length = 0;
  opened.length = 0;
  // Must come before the download, so that the timer that releases the blob's address is a fake
  // one.
  vi.useFakeTimers();
  vi.spyOn(window, 'open').mockImplementation((...args) => {
    opened.push(args);
    return null;
  });
  // Needs `function` instead of an arrow function, because `this` is the clicked link.
  // `getAttribute` tells a missing attribute, null, from an empty one.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved.push({ href: this.href, download: this.getAttribute('download') });
  });
  // The testing provider must come second, because it replaces the backend set up by the first.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
});
afterEach(() => void vi.useRealTimers());

it('saves a blob under its name, and releases its address after a minute', async () => {
  // The link is clicked before `download` returns, so the result needn't be awaited.
  void TestBed.inject(FileLoader).download(new Blob(['a,b']), { fileName: 'report.csv' });

  expect(saved).toEqual([{ href: expect.stringMatching(/^blob:/), download: 'report.csv' }]);
  const address = saved[0]?.href ?? '';
  // Reads the blob while its address still works. After the 60 seconds below, the same address
  // must fail.
  expect(await (await fetch(address)).text()).toBe('a,b');
  vi.advanceTimersByTime(60_000);
  await expect(fetch(address)).rejects.toThrow();
});

it('saves files of the page itself and opens other addresses in a new window', () => {
  const fileLoader = TestBed.inject(FileLoader);
  void fileLoader.download('assets/misc/template.csv');
  void fileLoader.download('https://files.brevane.example/call.wav');

  const template = new URL('assets/misc/template.csv', document.baseURI).href;
  expect(saved).toEqual([{ href: template, download: '' }]);
  expect(opened).toEqual([
    [new URL('https://files.brevane.example/call.wav'), '_blank', 'noopener'],
  ]);
});

it.each(['', '  ', 'javascript:alert(1)', 'file:///etc/passwd', 'http://'])(
  'rejects the address "%s"',
  (url) => {
    const fileLoader = TestBed.inject(FileLoader);
    // The error is thrown at once and not as a rejected promise, with or without `withAuth`.
    expect(() => fileLoader.download(url)).toThrow(`url "${url}" is not valid`);
    expect(() => fileLoader.download(url, { withAuth: true })).toThrow('is not valid');
    expect([...saved, ...opened]).toEqual([]);
  },
);

it('loads a protected file with the access token, and saves nothing if that fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const url = 'https://files.brevane.example/call.wav';
  const controller = TestBed.inject(HttpTestingController);
  const fileLoader = TestBed.inject(FileLoader);
  const options = { withAuth: true, fileName: 'Call 1.wav' };
  // Starts both requests before either is answered, so that one can fail and the other succeed.
  const downloads = [fileLoader.download(url, options), fileLoader.download(url, options)];

  const [refused, answered] = controller.match(url);
  expect(answered?.request.context.get(REQUIRES_AUTH)).toBe(true);
  // A refused request resolves to false instead of rejecting. `saved` is checked before the second
  // answer, while it must still be empty.
  refused?.flush(new Blob(), { status: 403, statusText: 'Forbidden' });
  expect(await downloads[0]).toBe(false);
  expect(saved).toEqual([]);
  answered?.flush(new Blob(['sound']));
  expect(await downloads[1]).toBe(true);
  expect(saved).toMatchObject([{ download: 'Call 1.wav' }]);
});
