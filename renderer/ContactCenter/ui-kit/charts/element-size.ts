import { ElementRef, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { observeResize } from '@core/utils/stream-operators.model';

/** The size of the component's own element in px. Undefined until it has been laid out. */
export function hostSize(): Signal<{ width: number; height: number } | undefined> {
  return toSignal(observeResize(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement));
}
