import type { ParamMap } from '@angular/router';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import {
  INTERACTION_ID_QUERY_KEY,
  INTERACTION_TAB_QUERY_KEY,
  type InteractionsTab,
  parseInteractionsTab,
} from '../interactions/interactions-tab.model';

// Query parameters of a link that opens a call or message in the agent workplace.

export const REQUEST_GUID_QUERY_KEY = 'requestGuid';
/** The warning to show if the call or message can't be found. */
export const WARNING_MESSAGE_QUERY_KEY = 'warningMessage';
export const ERROR_TYPE_QUERY_KEY = 'type';

export const CommunicationErrorType = { CouldNotLocateRequest: 'CouldNotLocateRequest' } as const;
export type CommunicationErrorType =
  (typeof CommunicationErrorType)[keyof typeof CommunicationErrorType];

const linkKeys = {
  tab: INTERACTION_TAB_QUERY_KEY,
  interactionId: INTERACTION_ID_QUERY_KEY,
  requestGuid: REQUEST_GUID_QUERY_KEY,
  warningMessage: WARNING_MESSAGE_QUERY_KEY,
  errorType: ERROR_TYPE_QUERY_KEY,
} as const;

/**
 * What a link opens in the agent workplace: a tab, a client or colleague, and a call or message.
 */
export type WorkplaceLink = {
  tab: InteractionsTab | null;
  interactionId: string | null;
  requestGuid: string | null;
  warningMessage: string | null;
  errorType: string | null;
};

/** Returns null if the URL has none of the parameters of a workplace link. */
export function readWorkplaceLink(params: ParamMap): WorkplaceLink | null {
  if (!Object.values(linkKeys).some((key) => params.has(key))) return null;
  return {
    tab: parseInteractionsTab(params.get(linkKeys.tab)),
    interactionId: params.get(linkKeys.interactionId),
    requestGuid: params.get(linkKeys.requestGuid),
    warningMessage: params.get(linkKeys.warningMessage),
    errorType: params.get(linkKeys.errorType),
  };
}

/** Merge this object into the query parameters to remove the workplace link from the URL. */
export const withoutWorkplaceLink: Readonly<Record<string, null>> = Object.fromEntries(
  Object.values(linkKeys).map((key) => [key, null]),
);

export type LinkWarning = {
  text: string;
  /** The reason for the warning. Sent to analytics, but not shown to the user. */
  reason?: 'NotAmongLast7DaysRecents' | 'NotAmong100LatestRequests';
};

/** Returns the warning to show if the link's target isn't on the open tab. */
export function getLinkWarning(
  { warningMessage, errorType }: WorkplaceLink,
  tab: InteractionsTab,
): LinkWarning | null {
  if (warningMessage) return { text: warningMessage };
  if (!errorType) return null;
  if (errorType === CommunicationErrorType.CouldNotLocateRequest) return getAgeWarning(tab);
  return { text: NotificationTexts.callNotLocated };
}

/** Returns the warning for a link to a call or message that is too old to appear on the tab. */
function getAgeWarning(tab: InteractionsTab): LinkWarning {
  return tab === 'Recent'
    ? { text: NotificationTexts.callNotInRecents, reason: 'NotAmongLast7DaysRecents' }
    : { text: NotificationTexts.callNotInLatest, reason: 'NotAmong100LatestRequests' };
}
