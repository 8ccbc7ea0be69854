import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ActiveStatusesQuery } from '../statuses/active-statuses.query';
import { MainStatusesQuery } from '../statuses/main-statuses.query';
import { of } from 'rxjs';
import { UserIconComponent } from './user-icon.component';

const dot = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';

function setUp() {
  TestBed.configureTestingModule({
    providers: [
      fake(ActiveStatusesQuery, {
        selectMain: () => of('1'),
        selectInnerPresence: () => of(undefined), // Only offline users have an inner presence.
      }),
      { provide: MainStatusesQuery, useValue: { selectSignal: () => signal({ name: 'Lunch' }) } },
    ],
  });
  const fixture = TestBed.createComponent(UserIconComponent);
  fixture.componentRef.setInput('name', 'Ann Weaver');
  const element: HTMLElement = fixture.nativeElement;
  return { fixture, element };
}

it('shows the initials instead of a broken picture, but tries the next picture again', async () => {
  const { fixture, element } = setUp();
  fixture.componentRef.setInput('imageUrl', 'data:image/gif;base64,broken');
  await vi.waitFor(() => expect(element.textContent.trim()).toBe('AW'));
  fixture.componentRef.setInput('imageUrl', dot);
  await vi.waitFor(() => expect(element.querySelector('img')?.alt).toBe('Ann Weaver'));
});

it('shows a status only while the guid of a colleague is set', async () => {
  const { fixture, element } = setUp();
  fixture.componentRef.setInput('userGuid', 'ann');
  await vi.waitFor(() => expect(element.querySelector('[aria-label=Lunch]')).toBeTruthy());
  fixture.componentRef.setInput('userGuid', null);
  await vi.waitFor(() => expect(element.querySelector('[aria-label=Lunch]')).toBeNull());
});
