import { Directive, input, signal } from '@angular/core';

/** Hides an image that can't be loaded, so that the parent component can show a name instead. */
@Directive({
  selector: 'img[appPicture]',
  exportAs: 'picture',
  host: {
    loading: 'lazy',
    '[src]': 'address()',
    '[style.display]': `isBroken() ? 'none' : null`,
    '(error)': 'isBroken.set(true)',
    '(load)': 'isBroken.set(false)',
  },
})
export class PictureDirective {
  readonly address = input.required<string>({ alias: 'appPicture' });
  readonly isBroken = signal(false);
}
