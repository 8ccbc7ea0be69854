/** What the left column shows. */
export const ContactsListMode = { Tabs: 0, Search: 1 } as const;
export type ContactsListMode = (typeof ContactsListMode)[keyof typeof ContactsListMode];
