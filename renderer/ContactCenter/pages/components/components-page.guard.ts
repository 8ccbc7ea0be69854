import type { CanActivateFn } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';

/** Prevents the workbench's code from being loaded where it is disabled. */
export const ComponentsPageGuard: CanActivateFn = () => rendererEnvironment.showUIComponentsPage;
