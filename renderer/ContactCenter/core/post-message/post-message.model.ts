import type { ToastKind } from '../toasts/toast.model';

/** The messages that web console pages send when they are shown in a frame. */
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

const createGuard =
  <Event extends keyof Payloads>(event: Event) =>
  (message: PostMessage): message is Extract<PostMessage, { event: Event }> =>
    message.event === event;

export const isWebphoneCallMessage = createGuard('webphone-call');
export const isExpandWebphoneMessage = createGuard('expand-webphone');
export const isNotificationMessage = createGuard('notification');
export const isInternalNavigationMessage = createGuard('internal-navigation');
export const isLogoutMessage = createGuard('logout');
export const isProfileSavedMessage = createGuard('profile-saved');
export const isSupportChatMessage = createGuard('support-chat');
export const isHeaderNotificationMessage = createGuard('header-notification');
export const isFormDirtyMessage = createGuard('form-dirty');
export const isKeydownEscapeMessage = createGuard('keydown-escape');
export const isRefreshPhonesMessage = createGuard('refresh-phones');

/** Returns false for messages from third-party scripts, which also run on web console pages. */
export const isBvInternalMessage = (data: unknown): boolean =>
  typeof data === 'string' ? data.includes('event') : 'event' in Object(data);

/** Returns null if the data is not a message from the web console. */
export function readPostMessage(data: unknown): PostMessage | null {
  if (!isBvInternalMessage(data)) return null;
  if (typeof data !== 'string') return data as PostMessage;
  try {
    return JSON.parse(data);
  } catch {
    return null; // The text is not JSON.
  }
}

/** Returns the origin of a URL, such as "https://example.com". */
export function parseUrlDomain(url: string): string {
  const address = /^https?:\/\/[^/]+\//.test(url) ? URL.parse(url) : null;
  if (!address) throw new Error(`cound not parse domain from url = ${url}`);
  return address.origin;
}
