import { Directive, input, signal } from '@angular/core';

/** Shows a picture. One that can't be loaded is hidden, so that its name can stand in its place. */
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
