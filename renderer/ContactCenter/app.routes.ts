import type { Routes } from '@angular/router';
import { componentsRoute } from '@pages/components/components.routes';

export const routes: Routes = [componentsRoute];
