/** Where an outside contact record comes from; "Self" is our own address book. */
export const crmSystems = ['Self', 'HubSpot', 'SalesForce', 'Zoho'] as const;
export type CrmSystem = (typeof crmSystems)[number];
