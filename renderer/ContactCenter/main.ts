/*
 * Starts the Angular application with `AppComponent` as its root and logs a failed start.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app.component';
import { applicationProviders } from './app.providers';

bootstrapApplication(AppComponent, { providers: applicationProviders }).catch((error: unknown) =>
  console.error('[Bootstrap]:', error),
);
