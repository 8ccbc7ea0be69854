import type { CanActivateFn } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';

/** Blocks the demo pages of the UI components unless the configuration enables them. */
export const ComponentsPageGuard: CanActivateFn = () => rendererEnvironment.showUIComponentsPage;
