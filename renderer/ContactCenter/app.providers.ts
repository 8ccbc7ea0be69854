import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { inject, type ApplicationConfig } from '@angular/core';
import { REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import {
  provideRouter,
  withHashLocation,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { OVERLAY_DEFAULT_CONFIG } from '@angular/cdk/overlay';
import { LoggerInterceptor } from '@core/http/logger.interceptor';
import { AuthInterceptor } from '@core/auth/auth.interceptor';
import { AblyRealtimeService } from '@core/realtime/ably-realtime.service';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { NavigationErrorService } from '@core/routing/navigation-error.service';
import { dataProviders } from '@data/data.providers';
import { webphoneProviders } from '@webphone/webphone.providers';
import { routes } from './app.routes';
import { mockProviders } from './mock.providers';

export const applicationProviders: ApplicationConfig['providers'] = [
  provideRouter(
    routes,
    withHashLocation(),
    // Restores the browser's history if the user cancels "Back" because of unsaved changes.
    withRouterConfig({ canceledNavigationResolution: 'computed' }),
    withNavigationErrorHandler((error) => inject(NavigationErrorService).report(error)),
  ),
  provideHttpClient(withInterceptorsFromDi()),
  { provide: HTTP_INTERCEPTORS, useExisting: LoggerInterceptor, multi: true },
  { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
  { provide: RealtimeEventsService, useClass: AblyRealtimeService },
  dataProviders,
  mockProviders,
  webphoneProviders,
  // Removing a style sheet is slow, because the browser then has to process all the others again.
  { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
  // Native popovers would cover everything, even the toasts and dialogs.
  { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } },
];
