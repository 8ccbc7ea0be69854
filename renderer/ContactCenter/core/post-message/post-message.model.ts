import type { ToastKind } from '../toasts/toast.model';

/** What pages of the web console tell the page whose frame they are in. */
type Payloads = {
  'webphone-call': { targetPhone: string };
  'expand-webphone': { number: string };
  notification: { message: string; notificationKind: ToastKind };
  'internal-navigation': { commands: string[]; query?: Record<string, string> };
  logout: unknown;
  'profile-saved': unknown;
  'support-chat': unknown;
  'header-notification': { notification: string };
  'form-dirty': { dirty: boolean };
  'keydown-escape': unknown;
  'refresh-phones': unknown;
};

export type PostMessage = {
  [Event in keyof Payloads]: { event: Event; data: Payloads[Event] };
}[keyof Payloads];

const is =
  <Event extends keyof Payloads>(event: Event) =>
  (message: PostMessage): message is Extract<PostMessage, { event: Event }> =>
    message.event === event;

export const isWebphoneCallMessage = is('webphone-call');
export const isExpandWebphoneMessage = is('expand-webphone');
export const isNotificationMessage = is('notification');
export const isInternalNavigationMessage = is('internal-navigation');
export const isLogoutMessage = is('logout');
export const isProfileSavedMessage = is('profile-saved');
export const isSupportChatMessage = is('support-chat');
export const isHeaderNotificationMessage = is('header-notification');
export const isFormDirtyMessage = is('form-dirty');
export const isKeydownEscapeMessage = is('keydown-escape');
export const isRefreshPhonesMessage = is('refresh-phones');

/** Frames also hold scripts of others, which send messages of their own. */
export const isBvInternalMessage = (data: unknown): boolean =>
  typeof data === 'string' ? data.includes('event') : 'event' in Object(data);

/** Null for what is no message of the console's. */
export function readPostMessage(data: unknown): PostMessage | null {
  if (!isBvInternalMessage(data)) return null;
  if (typeof data !== 'string') return data as PostMessage;
  try {
    return JSON.parse(data);
  } catch {
    return null; // a text that only mentions events
  }
}

/** The origin of an address with a path, as a message from there carries it. */
export function parseUrlDomain(url: string): string {
  const address = /^https?:\/\/[^/]+\//.test(url) ? URL.parse(url) : null;
  if (!address) throw new Error(`cound not parse domain from url = ${url}`);
  return address.origin;
}
