import { type ConnectedPosition, FlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import { Directive, input } from '@angular/core';
import { MatMenuTrigger } from '@angular/material/menu';

const centeredBelow: ConnectedPosition = {
  originX: 'center',
  originY: 'bottom',
  overlayX: 'center',
  overlayY: 'top',
};
const centeredAbove: ConnectedPosition = { ...centeredBelow, originY: 'top', overlayY: 'bottom' };

/** Like Angular Material's menu trigger, but can centre the menu below or above the button. */
@Directive({ selector: 'button[appMatMenuCenter]', exportAs: 'appMatMenuCenter' })
export class MatMenuCenterDirective extends MatMenuTrigger {
  readonly appMatMenuCenter = input(false);

  override openMenu(): void {
    super.openMenu();
    // The menu is already open, but gets its position only in the next rendering.
    const positionStrategy = this._overlayRef?.getConfig().positionStrategy;
    if (this.appMatMenuCenter() && positionStrategy instanceof FlexibleConnectedPositionStrategy) {
      positionStrategy.withPositions([centeredBelow, centeredAbove]);
    }
  }
}
