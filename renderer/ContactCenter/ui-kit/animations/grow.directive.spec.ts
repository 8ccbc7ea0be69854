/*
 * Runs the directive in a small host component and inspects the element's real animations, so it
 * needs a browser that doesn't ask for reduced motion.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { GrowDirective } from './grow.directive';

@Component({
  imports: [GrowDirective],
  template: `<p [appGrow]="text()" [startHeight]="12">{{ text() }}</p>`,
})
class ErrorComponent {
  readonly text = signal('Incorrect email');
}

it('animates a text that replaces another one, but not the first text', async () => {
  const fixture = TestBed.createComponent(ErrorComponent);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement.querySelector('p');
  // The first render only stores the text for later comparison.
  expect(element.getAnimations()).toEqual([]);

  fixture.componentInstance.text.set('Extension should be a number from 10 to 999');
  await fixture.whenStable();
  // Takes the first keyframe, where `startHeight` 12 becomes '12px' and the opacity is returned as
  // text.
  const [start] = element
    .getAnimations()
    .flatMap(({ effect }) => (effect instanceof KeyframeEffect ? effect.getKeyframes() : []));
  expect(start).toMatchObject({ height: '12px', opacity: '0' });
});
