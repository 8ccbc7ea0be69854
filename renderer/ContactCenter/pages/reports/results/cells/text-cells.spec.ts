import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { BusinessNumberComponent } from './business-number.component';
import { BusinessNumbersLookup } from './business-numbers-lookup';
import { LongTextComponent } from './long-text.component';
import { WorkgroupComponent } from './workgroup.component';

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [{ provide: AnalyticsService, useValue: { sendEvent: vi.fn() } }],
  });
});

it('keeps the lines of a long text during a search, and its match in view', async () => {
  const fixture = TestBed.createComponent(LongTextComponent);
  const element: HTMLElement = fixture.nativeElement;
  element.style.width = '200px';
  const text = `Called\nback <b>twice</b>\n${'and nobody answered\n'.repeat(30)}until noon`;
  fixture.componentRef.setInput('text', text);
  fixture.componentRef.setInput('search', 'NOON');
  await fixture.whenStable();
  await vi.waitFor(() => expect(element.textContent).toMatch(/^…\D+until noon$/));

  element.querySelector('button')?.click();
  await vi.waitFor(() => expect(document.querySelector('app-whole-text p')).not.toBeNull());
  const whole = document.querySelector<HTMLElement>('app-whole-text p');
  expect(whole?.textContent).toBe(text);
  expect(whole?.querySelector('.text-highlight-search')?.textContent).toBe('noon');
  await vi.waitFor(() => expect(whole?.scrollTop).toBeGreaterThan(0));
});

it.each([
  ['its present name', { guid: 'a', name: 'Old name' }, false, 'Sales'],
  [
    'the name that an analysis brings for a deleted one',
    { guid: 'b', name: 'Night' },
    true,
    'Night',
  ],
  ['nothing for a deleted one in a log', { guid: 'b', name: 'Night' }, false, '―'],
])('shows of a workgroup %s', async (_, workgroup, keepsFormer, expected) => {
  const fixture = TestBed.createComponent(WorkgroupComponent);
  const availableWorkgroups = [{ id: 1, guid: 'a', name: 'Sales', members: [] }];
  for (const [name, value] of Object.entries({ workgroup, keepsFormer, availableWorkgroups })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent.trim()).toBe(expected);
});

it.each([
  ['a number that the company never had', '+15125550199', true, '+1 512 555 0199'],
  ['calls without a number', '', true, '―'],
  ['nothing of an unknown number in a log', '+15125550199', false, ''],
])('shows %s', async (_, businessNumber, keepsUnknown, expected) => {
  const useValue = { find: () => undefined };
  TestBed.configureTestingModule({ providers: [{ provide: BusinessNumbersLookup, useValue }] });
  const fixture = TestBed.createComponent(BusinessNumberComponent);
  fixture.componentRef.setInput('businessNumber', businessNumber);
  fixture.componentRef.setInput('keepsUnknown', keepsUnknown);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent.trim()).toBe(expected);
});
