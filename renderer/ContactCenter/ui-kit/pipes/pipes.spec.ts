/*
 * Checks three pipes: one turns a count into a list of numbers, one prepares values for HTML,
 * links and frames, and one shows a running time. The first is created directly, while the other
 * two come from the test module, because they need a replaced window or fake timers.
 */
import { SecurityContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DomSanitizer } from '@angular/platform-browser';
import { WINDOW } from '@core/platform/window';
import { NotANumberError } from '@core/utils/api-errors.model';
import { type Observable, Subject } from 'rxjs';
import { SafePipe } from './safe.pipe';
import { TimerPipe } from './timer.pipe';
import { ToArrayPipe } from './to-array.pipe';

// The offset is the first number of the list, so 3 with the offset 1 gives 1 to 3. Text counts by
// its leading number, and a negative or null count gives an empty list.
it.each<[number | string | null, number | undefined, number[]]>([
  [3, undefined, [0, 1, 2]],
  ['2 rows', undefined, [0, 1]],
  [3, 1, [1, 2, 3]],
  [-2, undefined, []],
  [null, undefined, []],
])('converts %o with the offset %o to %o', (count, offset, expected) =>
  expect(new ToArrayPipe().transform(count, offset)).toEqual(expected),
);

it('throws if the count is not a number', () =>
  expect(() => new ToArrayPipe().transform('abc')).toThrow(NotANumberError));

describe('safe', () => {
  const window = {
    location: new URL('https://app.test/ContactCenter/'),
    config: { appUrl: 'https://app.test/ContactCenter/', webuiBaseUrl: 'https://console.test/ui' },
  };
  beforeEach(() => {
    const providers = [SafePipe, { provide: WINDOW, useValue: window }];
    TestBed.configureTestingModule({ providers });
  });
  type Type = 'html' | 'url' | 'resourceUrl';
  // Passes the pipe's result through Angular's sanitizer, as a template binding would. For a
  // resource URL the sanitizer throws on a plain string, so the pipe has to return a value that is
  // marked as trusted.
  const render = (value: string, type: Type, context: SecurityContext) => {
    const safeValue = TestBed.inject(SafePipe).transform(value, type);
    return TestBed.inject(DomSanitizer).sanitize(context, safeValue);
  };

  it('removes scripts from HTML and URLs', () => {
    const markup = '<b>5</b><img src="x" onerror="alert(1)">';
    expect(render(markup, 'html', SecurityContext.HTML)).toBe('<b>5</b><img src="x">');
    expect(render('javascript:alert(1)', 'url', SecurityContext.URL)).toMatch(/^unsafe:/);
  });

  // The third address begins with the text of an allowed origin but belongs to another host, so
  // comparing only the beginning isn't enough. The fourth has no scheme and takes that of the
  // page.
  it.each([
    ['https://console.test/reports', true],
    ['frame.html', true],
    ['https://console.test.evil.test/', false],
    ['//evil.test/', false],
    ['javascript:alert(1)', false],
    ['data:text/html,<script>alert(1)</script>', false],
  ])('allows %s in a frame: %s', (address, isAllowed) => {
    const shown = render(address, 'resourceUrl', SecurityContext.RESOURCE_URL);
    expect(shown).toBe(isAllowed ? address : 'about:blank');
  });
});

describe('timer', () => {
  const now = new Date('2026-03-01T12:00:00Z').getTime();
  const collectTexts = (stream: Observable<unknown>) => {
    const texts: unknown[] = [];
    stream.subscribe((text) => texts.push(text));
    return texts;
  };
  let pipe: TimerPipe;

  beforeEach(() => {
    vi.useFakeTimers({ now });
    TestBed.configureTestingModule({ providers: [TimerPipe] });
    pipe = TestBed.inject(TimerPipe);
  });
  afterEach(() => void vi.useRealTimers());

  it('counts up from a time in the past, whatever the time zone of the computer', () => {
    // 65.5 seconds have passed, which is shown as 01:05. Formatting them as a local time would
    // shift the minutes in zones that are half an hour off.
    const texts = collectTexts(pipe.transform(new Date(now - 65_500), 'mm:ss'));
    vi.advanceTimersByTime(1000);
    expect(texts).toEqual(['01:05', '01:06']);
  });

  it('counts seconds down', () => {
    const texts = collectTexts(pipe.transform(2, 's'));
    vi.advanceTimersByTime(2000);
    expect(texts).toEqual(['2', '1', '0']);
  });

  it('starts with the first date of a stream and ignores null after it', () => {
    // A null before the first date shows nothing, and a null after it must not stop the count.
    const dates = new Subject<Date | null>();
    const texts = collectTexts(pipe.transform(dates, 's'));
    dates.next(null);
    expect(texts).toEqual([]);
    dates.next(new Date(now));
    dates.next(null);
    vi.advanceTimersByTime(1000);
    expect(texts).toEqual(['0', '1']);
  });
});
