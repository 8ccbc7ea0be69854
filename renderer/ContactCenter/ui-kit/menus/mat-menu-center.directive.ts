import { type ConnectedPosition, FlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import { Directive, input } from '@angular/core';
import { MatMenuTrigger } from '@angular/material/menu';

const below: ConnectedPosition = {
  originX: 'center',
  originY: 'bottom',
  overlayX: 'center',
  overlayY: 'top',
};
const above: ConnectedPosition = { ...below, originY: 'top', overlayY: 'bottom' };

/** A menu trigger that can centre its menu. */
@Directive({ selector: 'button[appMatMenuCenter]', exportAs: 'appMatMenuCenter' })
export class MatMenuCenterDirective extends MatMenuTrigger {
  readonly appMatMenuCenter = input(false);

  override openMenu(): void {
    super.openMenu();
    // The menu already exists, but it gets its position only after the next rendering.
    const strategy = this._overlayRef?.getConfig().positionStrategy;
    if (this.appMatMenuCenter() && strategy instanceof FlexibleConnectedPositionStrategy) {
      strategy.withPositions([below, above]);
    }
  }
}
