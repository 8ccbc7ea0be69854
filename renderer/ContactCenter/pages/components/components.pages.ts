import type { Routes } from '@angular/router';

/**
 * The development build replaces this file with `components.pages.development.ts`, which contains
 * the workbench: demo pages for all UI components.
 */
export const componentsPages: Routes = [{ path: '**', children: [] }];
