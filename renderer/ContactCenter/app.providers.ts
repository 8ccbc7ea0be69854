import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { type ApplicationConfig } from '@angular/core';
import { provideRouter, withHashLocation } from '@angular/router';
import { OVERLAY_DEFAULT_CONFIG } from '@angular/cdk/overlay';
import { LoggerInterceptor } from '@core/http/logger.interceptor';
import { dataProviders } from '@data/data.providers';
import { routes } from './app.routes';

export const applicationProviders: ApplicationConfig['providers'] = [
  provideRouter(routes, withHashLocation()),
  provideHttpClient(withInterceptorsFromDi()),
  { provide: HTTP_INTERCEPTORS, useExisting: LoggerInterceptor, multi: true },
  dataProviders,
  // Popovers lie above everything, the toasts and the dialog included.
  { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } },
];
