/*
 * Tests the toasts from the service to the rendered text and buttons. Most tests run on a fake
 * clock: they open toasts through the service, advance the time and read which toast is visible.
 * The last test uses real time and real layout, because it measures the distance between a toast
 * and a text field.
 */
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import type { ToastOptions } from '@core/toasts/toast.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { ToastNotificationsContainerComponent } from './toast-notifications-container.component';

let fixture: ComponentFixture<ToastNotificationsContainerComponent>;
let toasts: ToastNotificationsService;

/**
 * Returns the text of the toast that is visible after the given time. Toasts that are fading out
 * don't count.
 */
async function shownAfter(ms: number): Promise<string | undefined> {
  // The async variant also lets promise callbacks run between the timers. The rendering comes
  // afterwards, so that the DOM reflects the state at the end of the given time.
  await vi.advanceTimersByTimeAsync(ms);
  fixture.detectChanges();
  const shown = [...fixture.nativeElement.querySelectorAll('app-toast-notification')];
  return shown.find((toast) => !toast.classList.contains('fade-out'))?.querySelector('p')
    .textContent;
}
const press = (label: string) => {
  const buttons: HTMLButtonElement[] = [...fixture.nativeElement.querySelectorAll('button')];
  // A button is found by its `aria-label` or, without one, by its text. If there is no such
  // button, nothing happens.
  buttons.find((button) => (button.ariaLabel ?? button.textContent.trim()) === label)?.click();
};

beforeEach(() => {
  // The clock is replaced before the component is created, so that nothing the component schedules
  // runs in real time.
  vi.useFakeTimers();
  fixture = TestBed.createComponent(ToastNotificationsContainerComponent);
  toasts = TestBed.inject(ToastNotificationsService);
});
afterEach(() => vi.useRealTimers());

it('shows the most urgent toast first, and then the others for their full time', async () => {
  toasts.openInfo('info');
  expect(await shownAfter(4000)).toBe('info');
  toasts.openError('error');
  toasts.openError('second error');
  // The second error waits without losing time. If its time had started on opening, it would have
  // expired together with the first one.
  expect(await shownAfter(4900)).toBe('error');
  expect(await shownAfter(200)).toBe('second error');
  expect(await shownAfter(4900)).toBe('info');
  // The info toast had already been visible for 4000 ms before the errors. That it is still there
  // 4900 ms after its return shows that its timer started from the beginning.
  expect(await shownAfter(4900)).toBe('info');
  expect(await shownAfter(200)).toBeUndefined();
});

it.each([
  ['its button', 'Download', true],
  ['the close button', 'Close', false],
])('keeps a toast with an action until %s is pressed', async (_, label, useActionHandler) => {
  const [handler, closed] = [vi.fn(), vi.fn()];
  const options: ToastOptions = { action: { label: 'Download', handler }, closed };
  toasts.openSuccess('ready', options);
  expect(await shownAfter(60_000)).toBe('ready');
  toasts.openInfo('less urgent');
  // After a minute on the screen, the toast with the action gives way even to a less urgent one.
  // It returns once that one has expired.
  expect(await shownAfter(0)).toBe('less urgent');
  expect(await shownAfter(5100)).toBe('ready');
  // Nothing is rendered between the two clicks, so the second one still finds the button.
  press(label);
  press(label); // The second click of a double click
  expect(await shownAfter(300)).toBeUndefined();
  expect(handler).toHaveBeenCalledTimes(useActionHandler ? 1 : 0);
  // Exactly one call with one argument, so the double click must not report a second result.
  expect(closed.mock.calls).toEqual([[{ useActionHandler }]]);
});

it('removes a waiting toast without calling its `closed` handler', async () => {
  const closed = vi.fn();
  toasts.openError('error');
  const id = toasts.openInfo('info', { closed });
  toasts.close(id);
  // By now the error has expired, and the closed info toast must not take its place.
  expect(await shownAfter(5100)).toBeUndefined();
  expect(closed).not.toHaveBeenCalled();
});

it('stays above the field in which the user is typing, even when the field grows', async () => {
  vi.useRealTimers();
  const container: HTMLElement = fixture.nativeElement;
  container.style.cssText = 'position: fixed; bottom: 8px; left: 8px';
  const field = document.createElement('textarea');
  // The container ends 8 px above the bottom of the window, which is inside the field. Without a
  // rise, the toast would cover the field.
  field.style.cssText = 'position: fixed; bottom: 0; left: 0; width: 300px; height: 40px';
  document.body.append(field);
  field.focus();
  const getGap = () => field.getBoundingClientRect().top - container.getBoundingClientRect().bottom;

  toasts.openError('error');
  fixture.detectChanges();
  await vi.waitFor(() => expect(getGap()).toBeGreaterThan(0));
  // The growth comes without a focus, scroll or window resize event, so the toast can only follow
  // by observing the field's own size.
  field.style.height = '120px';
  await vi.waitFor(() => expect(getGap()).toBeGreaterThan(0));
  field.remove();
});
