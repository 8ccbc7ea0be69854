import type { CanActivateFn } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';

/** Prevents the browser from loading the workbench's code if the workbench is disabled. */
export const ComponentsPageGuard: CanActivateFn = () => rendererEnvironment.showUIComponentsPage;
