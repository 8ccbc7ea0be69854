/** The sources of contact records. "Self" is our own address book. */
export const crmSystems = ['Self', 'HubSpot', 'SalesForce', 'Zoho'] as const;
export type CrmSystem = (typeof crmSystems)[number];
