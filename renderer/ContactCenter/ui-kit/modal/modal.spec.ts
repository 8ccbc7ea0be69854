/*
 * Runs the dialog component and the modal service together in a rendered page, and checks which
 * result a question gets. `ask` creates the component, shows a question through the service and
 * records its first result. `press` sends synthetic key presses and returns the event, which tells
 * whether the dialog has taken the key. The component is created before the question is shown,
 * because the service's subjects don't replay earlier values.
 */
import { OverlayContainer } from '@angular/cdk/overlay';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { take } from 'rxjs';
import { ModalComponent } from './modal.component';
import { ModalService, type ModalProperties } from './modal.service';

const properties: ModalProperties = {
  title: 'Delete the list',
  description: 'It holds <b>5</b> records',
  confirmText: 'Delete',
  cancelText: 'Keep',
};

async function ask(changes: Partial<ModalProperties> = {}) {
  const fixture = TestBed.createComponent(ModalComponent);
  const answers: string[] = [];
  const service = TestBed.inject(ModalService);
  const question$ = service.showModal(true, { ...properties, ...changes });
  // `showModal` ends an open question before it returns, so the 'closed' result of an older
  // question can't land in `answers`.
  question$.pipe(take(1)).subscribe((answer) => answers.push(answer));
  await fixture.whenStable();
  const find = (selector: string): HTMLElement => fixture.nativeElement.querySelector(selector);
  return { answers, find, service, fixture };
}
/**
 * Without `cancelable`, `preventDefault` would have no effect, and `defaultPrevented` would be
 * false for a key that the dialog has taken.
 */
const press = (target: EventTarget, key: string, options: KeyboardEventInit = {}) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...options });
  target.dispatchEvent(event);
  return event;
};

it.each([
  ['Escape anywhere', 'body', 'Escape', 'cancelled'],
  ['Enter anywhere', 'body', 'Enter', 'confirmed'],
])('%s answers the question', async (_, selector, key, answer) => {
  const { answers } = await ask();
  const target = document.querySelector(selector) ?? document;
  press(target, key, { repeat: true });
  expect(answers).toEqual([]);
  press(target, key);
  expect(answers).toEqual([answer]);
  expect(press(target, key).defaultPrevented).toBe(false); // The dialog is closed
});

it('Enter does not confirm right after the user has typed a character', async () => {
  const field = document.createElement('textarea');
  document.body.append(field);
  onTestFinished(() => field.remove());
  // Keeps the key press from bubbling up to the document. Enter is held back below only if the
  // typing is noticed earlier, for example in the capture phase.
  field.addEventListener('keydown', (event) => event.stopPropagation());
  const { answers } = await ask();
  press(field, 'a');
  press(document.body, 'Enter');
  expect(answers).toEqual([]);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  press(document.body, 'Enter');
  expect(answers).toEqual(['confirmed']);
});

it('Enter presses the focused button instead of confirming', async () => {
  const { answers, find } = await ask();
  // A dispatched key event doesn't make the browser click the button. So the test checks that the
  // default action is still allowed, and then clicks the button itself.
  expect(press(find('.secondary'), 'Enter').defaultPrevented).toBe(false);
  expect(answers).toEqual([]);
  find('.secondary').click();
  expect(answers).toEqual(['cancelled']);
});

it('ignores the key press that has opened the dialog', async () => {
  // The `timeStamp` of an event is set when it's created, so this key press is older than the
  // question, although it's dispatched later.
  const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
  const { answers } = await ask();
  document.body.dispatchEvent(event);
  expect(answers).toEqual([]);
});

it('appears in front of an open menu', async () => {
  const menu = document.createElement('div');
  // Covers the whole viewport, so the point at the centre belongs to the dialog only if the dialog
  // is above the overlay container.
  menu.style.cssText = 'position: fixed; inset: 0; z-index: 1000; pointer-events: auto';
  TestBed.inject(OverlayContainer).getContainerElement().append(menu);
  const { find } = await ask();
  const front = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  expect(find('.box').contains(front)).toBe(true);
});

it('the element in reach stays usable while a question is open', async () => {
  const other = document.createElement('button');
  other.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 100px; height: 100px';
  document.body.append(other);
  onTestFinished(() => other.remove());
  const { answers, service } = await ask();
  // The centre of the button. In a viewport of 800 by 600 it's (750, 550), and the button spans
  // 700 to 800 and 500 to 600.
  const front = () => document.elementFromPoint(innerWidth - 50, innerHeight - 50);
  expect(front()).not.toBe(other);
  service.inReach.set(other);
  await expect.poll(front).toBe(other);
  press(other, 'Enter');
  expect(answers).toEqual([]);
  press(document.body, 'Enter');
  expect(answers).toEqual(['confirmed']);
});

it('a new question closes the previous one', async () => {
  const { answers, find, service, fixture } = await ask();
  service.showModal(true, { ...properties, title: 'Delete the user' });
  await fixture.whenStable();
  expect(answers).toEqual(['closed']);
  expect(find('h2').textContent).toBe('Delete the user');
});

it('navigation cancels a question, but not the question of a route guard', async () => {
  const question = { ...properties, title: 'Discard changes' };
  const guard = () => TestBed.inject(ModalService).ask(question);
  // Must come before `ask`, because providers can't be changed once the test module has created a
  // component.
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: 'next', children: [], canActivate: [guard] }])],
  });
  const { answers, find } = await ask();
  const router = TestBed.inject(Router);
  await router.navigate([], { replaceUrl: true });
  expect(answers).toEqual([]);
  // Not awaited here, because the navigation waits for the guard, and the guard waits for the
  // click below.
  const navigation = router.navigate(['next'], { skipLocationChange: true });
  await vi.waitFor(() => expect(find('h2').textContent).toBe('Discard changes'));
  // If the navigation hadn't ended the first question, the guard's call of `showModal` would have
  // ended it with 'closed'.
  expect(answers).toEqual(['cancelled']);
  find('.primary').click();
  expect(await navigation).toBe(true);
});

it('renders HTML only if the caller allows it, and removes scripts', async () => {
  const text = await ask();
  expect(text.find('#modal-description').textContent).toBe('It holds <b>5</b> records');
  text.fixture.destroy();
  const description = '<b>5</b><img src="x" onerror="alert(1)">';
  const { find } = await ask({ allowHtml: true, description });
  expect(find('#modal-description').innerHTML).toBe('<b>5</b><img src="x">');
});
