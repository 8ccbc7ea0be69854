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
  /** Milliseconds. */
  duration: number | 'permanently';
};

export class WebphoneUninitializedError extends Error {
  constructor() {
    super('Webphone uninitialized');
  }
}

export class WebphoneCallInProgressError extends Error {
  constructor() {
    super('Call in progress');
  }
}

export class WebphoneCallNotFoundError extends Error {
  constructor(message = 'Call is not found') {
    super(message);
  }
}

export class WebphoneCallReferenceError extends Error {
  constructor() {
    super("Call doesn't have reference");
  }
}

export class WebphoneNothingToSwitchError extends Error {
  constructor() {
    super('Nothing switch');
  }
}

export class WebphoneSwitchNotAllowedError extends Error {
  constructor() {
    super("Switch isn't allowed");
  }
}

export class WebphoneNoBusinessNumberError extends Error {
  constructor() {
    super("User doesn't have any accesses business numbers");
  }
}

export class WebphoneNumberInCallError extends Error {
  constructor(number: string) {
    super(`[WebphoneNumberInCallError]: Number is in call: ${number}`);
  }
}
