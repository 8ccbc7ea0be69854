/** The access check of a record, such as a call recording, said no. */
export class AccessDeniedError extends Error {
  override readonly name = 'AccessDeniedError';
}

/** A report would answer with more data than the service sends. */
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
