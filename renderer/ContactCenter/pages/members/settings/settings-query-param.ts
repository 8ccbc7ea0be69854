/** Opens the settings dialog with the member editor. */
export const SETTINGS_QUERY_PARAM = 'settings';
