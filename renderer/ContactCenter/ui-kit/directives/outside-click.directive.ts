import { Directive, DOCUMENT, ElementRef, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { filter, fromEvent, map } from 'rxjs';

@Directive({ selector: '[appOutsideClick]' })
export class OutsideClickDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  // On its way down: a popup may stop the click later, and the click that made the element is past.
  readonly outsideClick = outputFromObservable(
    fromEvent(inject(DOCUMENT), 'click', { capture: true }).pipe(
      filter(({ target }) => !(target instanceof Node && this.element.contains(target))),
      map(() => undefined),
    ),
  );
}
