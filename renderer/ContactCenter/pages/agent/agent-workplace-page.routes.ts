import type { Routes } from '@angular/router';
import { AgentWorkplaceDeactivateGuard } from './agent-workplace-deactivate.guard';
import { AgentWorkplacePageComponent } from './agent-workplace-page.component';

export const agentWorkplaceRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    component: AgentWorkplacePageComponent,
    canDeactivate: [AgentWorkplaceDeactivateGuard],
  },
  { path: '**', redirectTo: '' },
];
