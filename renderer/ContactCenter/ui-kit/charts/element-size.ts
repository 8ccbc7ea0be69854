import { ElementRef, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { observeResize } from '@core/utils/stream-operators.model';

/**
 * Returns the size of the calling component's host element in px. Undefined before the first
 * layout.
 */
export function hostSize(): Signal<{ width: number; height: number } | undefined> {
  return toSignal(observeResize(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement));
}
