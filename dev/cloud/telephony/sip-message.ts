/*
 * Converts SIP messages between their text form and objects, and reads the header fields that
 * calls depend on. `parseSip` and `formatSip` are the two directions, and the one-line readers
 * each pick a part out of a header value or a URI, with a fallback instead of an error if it is
 * absent. `createResponse` uses `tagOf` to answer a request. No state is kept between messages.
 */
import { randomBytes } from 'node:crypto';
import {
  type SipHeader,
  type SipMessage,
  type SipParts,
  type SipRequest,
  type SipResponse,
} from './telephony.model.ts';

const reasons: Record<number, string> = {
  100: 'Trying',
  200: 'OK',
  400: 'Bad Request',
  401: 'Unauthorized',
  403: 'Forbidden',
  404: 'Not Found',
  480: 'Temporarily Unavailable',
  481: 'Call/Transaction Does Not Exist',
  486: 'Busy Here',
  487: 'Request Terminated',
  503: 'Service Unavailable',
};

export const isRequest = (message: SipMessage): message is SipRequest => 'method' in message;

export function parseSip(text: string): SipMessage {
  const endOfHeaders = text.indexOf('\r\n\r\n');
  const [startLine = '', ...headerLines] = text.slice(0, endOfHeaders).split('\r\n');
  const headers = headerLines.map((line): SipHeader => {
    // Splits at the first colon only, because values such as `<sip:100@localhost>` contain colons
    // too.
    const colon = line.indexOf(':');
    return [line.slice(0, colon).trim(), line.slice(colon + 1).trim()];
  });
  const parts = { headers, body: text.slice(endOfHeaders + 4) };
  const response = /^SIP\/2\.0 (\d+) ?(.*)$/.exec(startLine);
  if (response) return { ...parts, status: Number(response[1]), reason: response[2] ?? '' };
  const request = /^(\S+) (\S+) SIP\/2\.0$/.exec(startLine);
  if (!request) throw new Error(`not a SIP message: ${startLine}`);
  return { ...parts, method: request[1] ?? '', uri: request[2] ?? '' };
}

export function formatSip(message: SipMessage): string {
  const startLine = isRequest(message)
    ? `${message.method} ${message.uri} SIP/2.0`
    : `SIP/2.0 ${message.status} ${message.reason}`;
  const lines = message.headers.map(([name, value]) => `${name}: ${value}`);
  // Counts bytes, not characters: the body "é" has a length of 2.
  const length = `Content-Length: ${Buffer.byteLength(message.body)}`;
  // The empty string becomes the blank line that `parseSip` looks for between headers and body.
  return [startLine, ...lines, length, '', message.body].join('\r\n');
}

export const headerValues = ({ headers }: SipMessage, name: string): string[] =>
  headers
    .filter(([candidate]) => candidate.toLowerCase() === name.toLowerCase())
    .map(([, value]) => value);

export const headerValue = (message: SipMessage, name: string): string | undefined =>
  headerValues(message, name)[0];

/** Returns the SIP address in a From, To or Contact header, without the header's parameters. */
export const addressOf = (value = ''): string => /<([^>]*)>/.exec(value)?.[1] ?? value;
export const tagOf = (value = ''): string | undefined => /;tag=([^;>]+)/.exec(value)?.[1];
export const displayNameOf = (value = ''): string => /^\s*"([^"]*)"/.exec(value)?.[1] ?? '';
/**
 * `sip:+15125558001@localhost` gives `+15125558001`. An address without a user part gives an empty
 * string.
 */
export const userOf = (uri = ''): string => /^sips?:([^@;]+)@/.exec(uri)?.[1] ?? '';
export const branchOf = (message: SipMessage): string =>
  /;branch=([^;,]+)/.exec(headerValue(message, 'Via') ?? '')?.[1] ?? '';
/** Reads the CSeq header, which identifies the request that a response belongs to. */
export const sequenceOf = (message: SipMessage): { number: number; method: string } => {
  // "2 INVITE" gives 2 and INVITE. Without the header, the split yields one empty string, which
  // becomes the number 0.
  const [number = '0', method = ''] = (headerValue(message, 'CSeq') ?? '').split(/\s+/);
  return { number: Number(number), method };
};

export const newToken = (): string => randomBytes(8).toString('hex');

/** Creates a response with the headers that the sender needs to match it to the request. */
export function createResponse(
  request: SipRequest,
  status: number,
  { localTag = '', headers = [], body = '' }: Partial<SipParts> & { localTag?: string } = {},
): SipResponse {
  const copiedHeaders = request.headers
    .filter(([name]) => /^(via|from|to|call-id|cseq)$/i.test(name))
    .map(([name, value]): SipHeader => {
      // A To header that already has a tag belongs to an established dialog, so its tag must stay
      // as it is.
      const needsTag = localTag !== '' && /^to$/i.test(name) && !tagOf(value);
      return [name, needsTag ? `${value};tag=${localTag}` : value];
    });
  return { status, reason: reasons[status] ?? '', headers: [...copiedHeaders, ...headers], body };
}
