import type { Routes } from '@angular/router';

/**
 * The development build replaces this file with `components.pages.development.ts`, which contains
 * the workbench.
 */
export const componentsPages: Routes = [{ path: '**', children: [] }];
