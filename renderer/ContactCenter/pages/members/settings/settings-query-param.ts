/** With this query parameter, the member editor opens the settings dialog immediately. */
export const SETTINGS_QUERY_PARAM = 'settings';
