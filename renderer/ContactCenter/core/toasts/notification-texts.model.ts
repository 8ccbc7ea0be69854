/**
 * Holds fixed texts that are shown to users in toasts. `ToastNotificationsService` uses three of
 * them for its default errors. `as const` makes the properties read-only for the compiler and
 * gives each one its literal text as its type.
 */
export const NotificationTexts = {
  changesError:
    'Oops, it looks like your changes were not applied. Please try again later or contact support for assistance.',
  error: 'Something went wrong. Please try again later or contact our support team.',
  accessError: 'This action cannot take place due to your account permissions',
  callNotInRecents:
    "Couldn't locate the call in Recents since you haven't communicated with this contact in past 7 days. Please save it as your client to have communication history displayed in Clients.",
  callNotInLatest:
    "It seems that the requested call is not within the latest 100 events. We couldn't locate it in Workplace, but you can still search for it manually",
  callNotLocated: "We couldn't locate it in Workplace, but you can still search for it manually",
} as const;
