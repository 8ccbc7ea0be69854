export class AccessDeniedError extends Error {
  override readonly name = 'AccessDeniedError';
}

/** Thrown if a report has more data than the service can send. */
export class PayloadTooLargeError extends Error {
  override readonly name = 'PayloadTooLargeError';
}

export class NotANumberError extends Error {
  override readonly name = 'NotANumberError';
}

export class NotImplementedError extends Error {
  override readonly name = 'NotImplementedError';

  constructor(...args: unknown[]) {
    super(args.length ? `not implemented; arguments: ${args.join()}` : 'not implemented');
  }
}
