import type { Provider } from '@angular/core';

/** Development builds replace this file with `mock.providers.development.ts`. */
export const mockProviders: Provider[] = [];
