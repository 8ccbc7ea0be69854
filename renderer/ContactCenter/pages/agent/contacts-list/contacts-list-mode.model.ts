/** The left column shows either the tabs with their lists, or the search. */
export const ContactsListMode = { Tabs: 0, Search: 1 } as const;
export type ContactsListMode = (typeof ContactsListMode)[keyof typeof ContactsListMode];
