/*
 * Renders three kinds of text cells with TestBed and compares the text in the DOM with what the
 * user should see. The first test follows a long text from its shortened form to the opened popup.
 * The two tables go through the fallbacks of the workgroup and business number cells, one row per
 * case.
 */
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { BusinessNumberComponent } from './business-number.component';
import { BusinessNumbersLookup } from './business-numbers-lookup';
import { LongTextComponent } from './long-text.component';
import { WorkgroupComponent } from './workgroup.component';

beforeEach(() => {
  // The business number test calls `configureTestingModule` again. Both calls add up, as long as
  // they come before the first `createComponent`.
  TestBed.configureTestingModule({ providers: [fake(AnalyticsService, { sendEvent: vi.fn() })] });
});

it('opens a long text with all its lines, and scrolls to the match of the search', async () => {
  const fixture = TestBed.createComponent(LongTextComponent);
  const element: HTMLElement = fixture.nativeElement;
  // The narrow cell can't hold the text, so the text has to be shortened.
  element.style.width = '200px';
  // The `<b>` tags check that markup in a text is shown literally, and the 30 repeated lines make
  // the text taller than the 176px box, so that it can scroll.
  const text = `Called\nback <b>twice</b>\n${'and nobody answered\n'.repeat(30)}until noon`;
  fixture.componentRef.setInput('text', text);
  fixture.componentRef.setInput('search', 'NOON');
  await fixture.whenStable();
  // The match is at the end, so the beginning is cut. `\D` also matches line breaks, which `.`
  // wouldn't.
  await vi.waitFor(() => expect(element.textContent).toMatch(/^…\D+until noon$/));

  element.querySelector('button')?.click();
  await vi.waitFor(() => expect(document.querySelector('app-whole-text p')).not.toBeNull());
  const whole = document.querySelector<HTMLElement>('app-whole-text p');
  expect(whole?.textContent).toBe(text);
  // The search ignores case, but the highlight keeps the spelling of the text: 'NOON' marks
  // 'noon'.
  expect(whole?.querySelector('.text-highlight-search')?.textContent).toBe('noon');
  await vi.waitFor(() => expect(whole?.scrollTop).toBeGreaterThan(0));
});

it.each([
  ['the current name of a workgroup', { guid: 'a', name: 'Old name' }, false, 'Sales'],
  [
    'the former name of a deleted workgroup in an analysis',
    { guid: 'b', name: 'Night' },
    true,
    'Night',
  ],
  ['a dash for a deleted workgroup in a log', { guid: 'b', name: 'Night' }, false, '―'],
])('shows %s', async (_, workgroup, showsFormer, expected) => {
  const fixture = TestBed.createComponent(WorkgroupComponent);
  // Only guid 'a' exists here, so guid 'b' stands for a deleted workgroup.
  const availableWorkgroups = [{ id: 1, guid: 'a', name: 'Sales', members: [] }];
  for (const [name, value] of Object.entries({ workgroup, showsFormer, availableWorkgroups })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent.trim()).toBe(expected);
});

it.each([
  ['a number that the company never had', '+15125550199', true, '+1 512 555 0199'],
  ['a dash for calls without a number', '', true, '―'],
  ['nothing for an unknown number in a log', '+15125550199', false, ''],
])('shows %s', async (_, businessNumber, showsUnknown, expected) => {
  // The lookup finds nothing, so that each row tests a fallback.
  const lookup = { find: () => undefined };
  TestBed.configureTestingModule({ providers: [fake(BusinessNumbersLookup, lookup)] });
  const fixture = TestBed.createComponent(BusinessNumberComponent);
  fixture.componentRef.setInput('businessNumber', businessNumber);
  fixture.componentRef.setInput('showsUnknown', showsUnknown);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent.trim()).toBe(expected);
});
