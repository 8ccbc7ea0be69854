/*
 * Maps the dialer's paths to its pages for lists and campaigns, with guards on the campaign
 * routes. Empty and unknown paths lead to the campaigns page.
 */
import { inject } from '@angular/core';
import { type CanActivateFn, Router, type Routes } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';
import { requireViewRight } from '@core/routing/workplace.guards';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { OutboundCampaignEditorPageComponent } from './campaign-editor/outbound-campaign-editor-page.component';
import { OutboundCampaignsPageComponent } from './campaigns-page/outbound-campaigns-page.component';
import { ListEditorPageComponent, ListsPageComponent } from './lists-pages.component';

const { id, lists, campaigns } = PowerDialerRouteTokens;

/**
 * Returning a `UrlTree` makes the router redirect to the root, where `false` would only cancel the
 * navigation.
 */
const CampaignEditGuard: CanActivateFn = () =>
  inject(AutodialerAccessControlService).mayEditCampaigns() || inject(Router).createUrlTree(['/']);

/**
 * The router takes the first match, so `**` must stay last or it would swallow the paths after it.
 * The empty path needs `pathMatch: 'full'`, because an empty prefix matches every URL.
 */
export const powerDialerRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: campaigns },
  { path: lists, component: ListsPageComponent },
  { path: `${lists}/:${id}`, component: ListEditorPageComponent },
  {
    path: campaigns,
    canActivate: [requireViewRight('autodialer:campaigns')],
    component: OutboundCampaignsPageComponent,
  },
  {
    path: `${campaigns}/:${id}`,
    canActivate: [CampaignEditGuard],
    component: OutboundCampaignEditorPageComponent,
  },
  { path: '**', redirectTo: campaigns },
];
