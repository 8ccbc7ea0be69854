import {
  createOverlayRef,
  createGlobalPositionStrategy,
  type OverlayRef,
} from '@angular/cdk/overlay';
import { ComponentPortal, type ComponentType } from '@angular/cdk/portal';
import type { Injector } from '@angular/core';

/**
 * Opens a component as a dialog. The component gets the input `overlayRef`, whose `dispose()` closes
 * the dialog.
 */
export function openCenteredOverlay(
  injector: Injector,
  component: ComponentType<unknown>,
  inputs: Record<string, unknown> = {},
): OverlayRef {
  const overlayRef = createOverlayRef(injector, {
    hasBackdrop: true,
    positionStrategy: createGlobalPositionStrategy(injector)
      .centerHorizontally()
      .centerVertically(),
  });
  const dialog = overlayRef.attach(new ComponentPortal(component, null, injector));
  for (const [name, value] of Object.entries({ ...inputs, overlayRef })) {
    dialog.setInput(name, value);
  }
  return overlayRef;
}
