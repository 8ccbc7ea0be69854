import { Directive, DOCUMENT, ElementRef, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { filter, fromEvent, map } from 'rxjs';

@Directive({ selector: '[appOutsideClick]' })
export class OutsideClickDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  // Listens in the capture phase, because a popup may stop the click before it bubbles up here.
  readonly outsideClick = outputFromObservable(
    fromEvent(inject(DOCUMENT), 'click', { capture: true }).pipe(
      filter(({ target }) => !(target instanceof Node && this.element.contains(target))),
      map(() => undefined),
    ),
  );
}
