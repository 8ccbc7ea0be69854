/*
 * Shows the workplace page at the empty path and redirects other paths to it. The search store and
 * its API service are provided on the route, so the page and its children share one instance of
 * each.
 */
import type { Routes } from '@angular/router';
import { AgentWorkplaceDeactivateGuard } from './agent-workplace-deactivate.guard';
import { AgentWorkplacePageComponent } from './agent-workplace-page.component';
import {
  ContactsSearchApiService,
  HttpContactsSearchApiService,
} from './contacts-search/contacts-search-api.service';
import { SearchStore } from './contacts-search/search.store';

/**
 * The router takes the first match, so the wildcard must stay last.
 */
export const agentWorkplaceRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    component: AgentWorkplacePageComponent,
    canDeactivate: [AgentWorkplaceDeactivateGuard],
    providers: [
      SearchStore,
      { provide: ContactsSearchApiService, useClass: HttpContactsSearchApiService },
    ],
  },
  { path: '**', redirectTo: '' },
];
