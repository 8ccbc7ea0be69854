import type { CanActivateFn } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';

/** Turned away here, the page's code is never loaded. */
export const ComponentsPageGuard: CanActivateFn = () => rendererEnvironment.showUIComponentsPage;
