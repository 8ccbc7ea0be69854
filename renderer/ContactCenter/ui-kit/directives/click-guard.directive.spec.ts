/*
 * Tests the guard by setting the time of its animations instead of waiting for it to pass. The
 * elements are fixed and fill the window, so a hit test at the centre shows what a click would
 * reach. One test covers a guarded button, the other a layer that briefly catches clicks meant for
 * what lies behind it.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ClickGuardDirective } from './click-guard.directive';

@Component({
  imports: [ClickGuardDirective],
  template: `<button [appClickGuard]="[action(), place()]">{{ label() }}</button>`,
  styles: 'button { position: fixed; inset: 0 }',
})
class RowComponent {
  readonly action = signal('Pause');
  readonly place = signal(0);
  readonly label = signal('Pause');
}

it('ignores clicks for a moment after it appears, moves or gets another action', async () => {
  const fixture = TestBed.createComponent(RowComponent);
  const { componentInstance: row, nativeElement: host } = fixture;
  const button: HTMLElement = host.querySelector('button');
  const isClickable = () => document.elementFromPoint(innerWidth / 2, innerHeight / 2) === button;
  const passTime = (ms: number) => {
    for (const animation of button.getAnimations()) animation.currentTime = ms;
  };

  // The first change does nothing, so that pass tests the guard that starts when the button
  // appears.
  for (const change of [() => undefined, () => row.place.set(1), () => row.action.set('Resume')]) {
    change();
    await fixture.whenStable();
    expect(isClickable()).toBe(false);
    passTime(490);
    expect(isClickable()).toBe(false);
    passTime(500);
    expect(isClickable()).toBe(true);
  }
  // The label isn't among the guarded values, so changing it starts no new animation.
  row.label.set('Resume it');
  await fixture.whenStable();
  expect(isClickable()).toBe(true);
});

@Component({
  imports: [ClickGuardDirective],
  template: `
    <button>Behind</button>
    <div catchesClicks [appClickGuard]="[action()]"></div>
  `,
  styles: 'button, div { position: fixed; inset: 0 }',
})
class LayerComponent {
  readonly action = signal('Answer');
}

it('the layer keeps clicks from reaching the button behind it', async () => {
  const fixture = TestBed.createComponent(LayerComponent);
  const host: HTMLElement = fixture.nativeElement;
  const findClickTarget = () =>
    document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.localName;
  // The signal already holds 'Answer', so the first pass tests the layer's appearance and the
  // second a changed value.
  for (const action of ['Answer', 'Hang up']) {
    fixture.componentInstance.action.set(action);
    await fixture.whenStable();
    expect(findClickTarget()).toBe('div');
    for (const animation of host.getAnimations({ subtree: true })) animation.finish();
    expect(findClickTarget()).toBe('button');
  }
});
