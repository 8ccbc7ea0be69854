import type { Provider } from '@angular/core';

/** The development build replaces this file with the one that provides invented data. */
export const mockProviders: Provider[] = [];
