import { MS_IN_MINUTE } from '@core/utils/time-units.model';

/** Identifies the user in the chat. Without it, the user is an anonymous visitor. */
export type HubspotChatIdentification = { token: string; email: string };
/** Despite its name, `exp` is the time when the data was stored, in ms. */
export type StoredChatIdentification = { exp: number; data: HubspotChatIdentification };

export const hubspotChatTokenExpirationTimeInHours = 12;

/** The origins of the messages that the chat widget sends to the page. */
export const chatWidgetOrigins: readonly string[] = ['https://app.hubspot.com'];

export type ChatScript = { id: string; src: string; attributes: Record<string, string> };

/** Returns null if the stored identification is incomplete or has expired. */
export function readChatIdentification(
  stored: Partial<StoredChatIdentification> | null,
  now: number,
): HubspotChatIdentification | null {
  const { exp: storedAt, data: identification } = stored ?? {};
  if (!storedAt || !identification?.token || !identification.email) return null;
  const lifetimeMs = hubspotChatTokenExpirationTimeInHours * 60 * MS_IN_MINUTE;
  const isValid = now - storedAt < lifetimeMs;
  return isValid ? identification : null;
}

/** Returns HubSpot's scripts for this account. */
export function listChatScripts(portalId: string): ChatScript[] {
  const loader = { 'data-loader': 'hs-scriptloader' };
  const portal = {
    ...loader,
    'data-hsjs-portal': portalId,
    'data-hsjs-env': 'prod',
    'data-hsjs-hublet': 'na1',
  };
  return [
    {
      id: 'hs-analytics',
      src: `https://js.hs-analytics.net/analytics/${portalId}.js`,
      attributes: {},
    },
    {
      id: `hs-ads-pixel-${portalId}`,
      src: 'https://js.hsadspixel.net/fb.js',
      attributes: { ...portal, 'data-ads-portal-id': portalId, 'data-ads-env': 'prod' },
    },
    {
      id: 'hubspot-messages-loader',
      src: 'https://js.usemessages.com/conversations-embed.js',
      attributes: portal,
    },
    {
      id: `cookieBanner-${portalId}`,
      src: `https://js.hs-banner.com/v2/${portalId}/banner.js`,
      attributes: { ...portal, 'data-cookieconsent': 'ignore', 'data-hs-ignore': 'true' },
    },
  ];
}
