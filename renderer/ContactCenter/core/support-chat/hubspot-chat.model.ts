import { MS_IN_MINUTE } from '@core/utils/time-units.model';

/** Tells the chat who writes. Without it the visitor stays anonymous. */
export type HubspotChatIdentification = { token: string; email: string };
/** `exp` is the time of storing in ms, despite its name. */
export type StoredChatIdentification = { exp: number; data: HubspotChatIdentification };

export const hubspotChatTokenExpirationTimeInHours = 12;

/** The widget posts its messages to the page from there. */
export const chatWidgetOrigins: readonly string[] = ['https://app.hubspot.com'];

export type ChatScript = { id: string; src: string; attributes: Record<string, string> };

/** Returns the identification that was stored, unless it is incomplete or too old. */
export function readChatIdentification(
  stored: Partial<StoredChatIdentification> | null,
  now: number,
): HubspotChatIdentification | null {
  const { exp, data } = stored ?? {};
  if (!exp || !data?.token || !data.email) return null;
  return now - exp < hubspotChatTokenExpirationTimeInHours * 60 * MS_IN_MINUTE ? data : null;
}

/** Returns the scripts of the vendor's account, in their order. */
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
