/*
 * Provides the absolute paths `/members/profile` and `/legacy/settings` as injection tokens, so
 * that their users needn't join the segments themselves.
 */
import { InjectionToken } from '@angular/core';
import { LegacyRoutePaths, RoutePaths } from './route-paths.model';

export const PROFILE_PATH = new InjectionToken<string>('profile path', {
  factory: () => `/${RoutePaths.members}/${RoutePaths.profile}`,
});
export const SETTINGS_PATH = new InjectionToken<string>('settings path', {
  factory: () => `/${RoutePaths.legacy}/${LegacyRoutePaths.settings}`,
});
