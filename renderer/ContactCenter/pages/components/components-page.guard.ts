import type { CanActivateFn } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';

/** Opens the demo pages of the UI components only if the configuration enables them. */
export const ComponentsPageGuard: CanActivateFn = () => rendererEnvironment.showUIComponentsPage;
