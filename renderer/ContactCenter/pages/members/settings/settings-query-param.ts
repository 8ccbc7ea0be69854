/** This query parameter makes the member editor open the settings dialog immediately. */
export const SETTINGS_QUERY_PARAM = 'settings';
