import { Directive, signal } from '@angular/core';

/** Hides a picture that can't be loaded, so that something else can be shown in its place. */
@Directive({
  selector: 'img[appPicture]',
  exportAs: 'picture',
  host: {
    '[style.display]': `isBroken() ? 'none' : null`,
    '(error)': 'isBroken.set(true)',
    '(load)': 'isBroken.set(false)',
  },
})
export class PictureDirective {
  readonly isBroken = signal(false);
}
