import { Directive, input, signal } from '@angular/core';

/** Shows an image file. One that can't be loaded is hidden, and its name can stand in its place. */
@Directive({
  selector: 'img[appPicture]',
  exportAs: 'picture',
  host: {
    loading: 'lazy',
    '[src]': 'file().fileUrl',
    '[alt]': 'file().fileName',
    '[style.display]': `isBroken() ? 'none' : null`,
    '(error)': 'isBroken.set(true)',
    '(load)': 'isBroken.set(false)',
  },
})
export class PictureDirective {
  readonly file = input.required<{ fileUrl?: string; fileName?: string }>({ alias: 'appPicture' });
  readonly isBroken = signal(false);
}
