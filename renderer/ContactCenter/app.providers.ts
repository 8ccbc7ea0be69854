import { provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { type ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { OVERLAY_DEFAULT_CONFIG } from '@angular/cdk/overlay';
import { routes } from './app.routes';

export const applicationProviders: ApplicationConfig['providers'] = [
  provideRouter(routes, withHashLocation()),
  provideHttpClient(withInterceptorsFromDi()),
  // Popovers lie above everything, the toasts and the dialog included.
  { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } },
];
