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
  question$.pipe(take(1)).subscribe((answer) => answers.push(answer));
  await fixture.whenStable();
  const find = (selector: string): HTMLElement => fixture.nativeElement.querySelector(selector);
  return { answers, find, service, fixture };
}
const press = (target: EventTarget, key: string, options: KeyboardEventInit = {}) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...options });
  target.dispatchEvent(event);
  return event;
};

it.each([
  ['Escape anywhere', 'body', 'Escape', 'cancelled'],
  ['Enter anywhere', 'body', 'Enter', 'confirmed'],
])('takes %s for an answer', async (_, selector, key, answer) => {
  const { answers } = await ask();
  const target = document.querySelector(selector) ?? document;
  press(target, key, { repeat: true });
  expect(answers).toEqual([]);
  press(target, key);
  expect(answers).toEqual([answer]);
  expect(press(target, key).defaultPrevented).toBe(false); // nothing is asked any more
});

it('does not take the end of a typed text for an answer', async () => {
  const field = document.createElement('textarea');
  document.body.append(field);
  onTestFinished(() => field.remove());
  field.addEventListener('keydown', (event) => event.stopPropagation());
  const { answers } = await ask();
  press(field, 'a');
  press(document.body, 'Enter');
  expect(answers).toEqual([]);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  press(document.body, 'Enter');
  expect(answers).toEqual(['confirmed']);
});

it('leaves Enter to the button that has the focus', async () => {
  const { answers, find } = await ask();
  expect(press(find('.secondary'), 'Enter').defaultPrevented).toBe(false);
  expect(answers).toEqual([]);
  find('.secondary').click();
  expect(answers).toEqual(['cancelled']);
});

it('does not take the key that led to the question for its answer', async () => {
  const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
  const { answers } = await ask();
  document.body.dispatchEvent(event);
  expect(answers).toEqual([]);
});

it('lies above a menu that is open', async () => {
  const menu = document.createElement('div');
  menu.style.cssText = 'position: fixed; inset: 0; z-index: 1000; pointer-events: auto';
  TestBed.inject(OverlayContainer).getContainerElement().append(menu);
  const { find } = await ask();
  const front = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  expect(find('.box').contains(front)).toBe(true);
});

it('leaves the user what is to stay in reach', async () => {
  const other = document.createElement('button');
  other.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 100px; height: 100px';
  document.body.append(other);
  onTestFinished(() => other.remove());
  const { answers, service } = await ask();
  const front = () => document.elementFromPoint(innerWidth - 50, innerHeight - 50);
  expect(front()).not.toBe(other);
  service.inReach.set(other);
  await expect.poll(front).toBe(other);
  press(other, 'Enter');
  expect(answers).toEqual([]);
  press(document.body, 'Enter');
  expect(answers).toEqual(['confirmed']);
});

it('closes a question that another one replaces', async () => {
  const { answers, find, service, fixture } = await ask();
  service.showModal(true, { ...properties, title: 'Delete the user' });
  await fixture.whenStable();
  expect(answers).toEqual(['closed']);
  expect(find('h2').textContent).toBe('Delete the user');
});

it('is cancelled when the user goes to another page, unless that page asks', async () => {
  const question = { ...properties, title: 'Discard changes' };
  const guard = () => TestBed.inject(ModalService).ask(question);
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: 'next', children: [], canActivate: [guard] }])],
  });
  const { answers, find } = await ask();
  const router = TestBed.inject(Router);
  await router.navigate([], { replaceUrl: true });
  expect(answers).toEqual([]);
  const navigation = router.navigate(['next'], { skipLocationChange: true });
  await vi.waitFor(() => expect(find('h2').textContent).toBe('Discard changes'));
  expect(answers).toEqual(['cancelled']);
  find('.primary').click();
  expect(await navigation).toBe(true);
});

it('shows markup only where the caller asks for it, and then without scripts', async () => {
  const text = await ask();
  expect(text.find('#modal-description').textContent).toBe('It holds <b>5</b> records');
  text.fixture.destroy();
  const description = '<b>5</b><img src="x" onerror="alert(1)">';
  const { find } = await ask({ allowHtml: true, description });
  expect(find('#modal-description').innerHTML).toBe('<b>5</b><img src="x">');
});
