import { toLoggedError } from '@core/http/logged-error.model';

/** The errors that the softphone's banner can show. */
export const WebphoneError = {
  Connection: 'connection',
  WebphoneBusy: 'webphone-busy',
  LineBusy: 'line-busy',
  NumberUnreachable: 'number-unreachable',
  CallToSelf: 'call-to-self',
  NotAllowedMicrophone: 'not-allowed-microphone',
  ManageViewNotAllowed: 'manage-view-not-allowed',
} as const;
export type WebphoneError = (typeof WebphoneError)[keyof typeof WebphoneError];

export type WebphoneCustomError = {
  type: WebphoneError;
  /** How long the banner stays visible, in ms. */
  duration: number | 'permanently';
};

/** Thrown when an operation isn't possible at the moment, for example a second call. */
export abstract class WebphoneRefusal extends Error {}

export class WebphoneUninitializedError extends WebphoneRefusal {
  constructor() {
    super('Webphone uninitialized');
  }
}

export class WebphoneCallInProgressError extends WebphoneRefusal {
  constructor() {
    super('Call in progress');
  }
}

export class WebphoneCallNotFoundError extends WebphoneRefusal {
  constructor(message = 'Call is not found') {
    super(message);
  }
}

export class WebphoneCallReferenceError extends WebphoneRefusal {
  constructor() {
    super("Call doesn't have reference");
  }
}

export class WebphoneNothingToSwitchError extends WebphoneRefusal {
  constructor() {
    super('Nothing switch');
  }
}

export class WebphoneSwitchNotAllowedError extends WebphoneRefusal {
  constructor() {
    super("Switch isn't allowed");
  }
}

export class WebphoneNoBusinessNumberError extends WebphoneRefusal {
  constructor() {
    super("User doesn't have any accesses business numbers");
  }
}

export class WebphoneNumberInCallError extends WebphoneRefusal {
  constructor(number: string) {
    super(`[WebphoneNumberInCallError]: Number is in call: ${number}`);
  }
}

/**
 * Logs the error if an operation fails. The controller has already shown any error that the user
 * needs to see.
 */
export async function logFailure(operation: Promise<unknown>): Promise<void> {
  try {
    await operation;
  } catch (error) {
    if (error instanceof WebphoneRefusal) console.info('[Webphone]: Refused', error.message);
    else console.error('[Webphone]:', toLoggedError(error));
  }
}
