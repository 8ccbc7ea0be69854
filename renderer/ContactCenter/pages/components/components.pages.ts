import type { Routes } from '@angular/router';

/** The development build replaces this file with the one that names the workbench's pages. */
export const componentsPages: Routes = [{ path: '**', children: [] }];
