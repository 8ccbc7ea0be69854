import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { type CloudRequest, json, type Router } from './router.ts';
import { type Traffic } from './traffic.ts';

/** Only pages from the desktop client, the web console or this machine may read responses. */
const allowedOrigins =
  /^(https:\/\/(desktop|my)\.brevane\.example|https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?)$/;

const exposedHeaders = [
  'Content-Disposition',
  'Retry-After',
  'X-CREATED-ID',
  'X-ERROR-AMOUNT',
  'X-FDNC-RESULT',
  'X-IMPORTED-AMOUNT',
  'X-LINES-LIMIT',
  'X-LISTS-LIMIT',
  'X-TAG',
  'X-TOTAL-AMOUNT',
];

const corsHeaders = (origin: string | undefined): Record<string, string> =>
  origin !== undefined && allowedOrigins.test(origin)
    ? {
        'access-control-allow-origin': origin,
        'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
        'access-control-allow-headers': 'authorization, content-type, x-api-webtoken',
        'access-control-expose-headers': exposedHeaders.join(', '),
        'access-control-max-age': '600',
        vary: 'origin',
      }
    : {};

async function readRequest(message: IncomingMessage): Promise<[CloudRequest, URL]> {
  const scheme = 'encrypted' in message.socket ? 'https' : 'http';
  const url = new URL(message.url ?? '/', `${scheme}://${message.headers.host ?? 'localhost'}`);
  const chunks: Buffer[] = [];
  for await (const chunk of message) chunks.push(chunk);
  const request = {
    method: message.method ?? 'GET',
    path: url.pathname,
    params: {},
    query: url.searchParams,
    headers: message.headers,
    body: Buffer.concat(chunks),
    origin: url.origin,
  };
  return [request, url];
}

/**
 * Makes a request fail as in a broken network. Browsers may retry a request whose connection closes
 * without a response. A retried POST could take effect twice, so all requests except GET get an
 * invalid response instead.
 */
function cutConnection({ method, socket }: IncomingMessage, response: ServerResponse): void {
  if (method === 'GET') response.destroy();
  else socket.end('-');
}

/** Handles all HTTP requests. Traffic rules and the request log don't apply to the control API. */
export function createListener(
  service: Router,
  control: Router,
  traffic: Traffic,
): RequestListener {
  return async (message, response) => {
    const cors = corsHeaders(message.headers.origin);
    if (message.method === 'OPTIONS') {
      response.writeHead(204, cors).end();
      return;
    }
    try {
      const [request, url] = await readRequest(message);
      const answer = request.path.startsWith('/_control/')
        ? await control.answer(request)
        : await traffic.handle(request, url.href, () => service.answer(request));
      const mustDisconnect = answer === null;
      if (mustDisconnect) {
        cutConnection(message, response);
        return;
      }
      response.writeHead(answer.status, { ...cors, ...answer.headers }).end(answer.body);
    } catch (error) {
      const hasClientDisconnected = message.destroyed && !message.complete;
      if (hasClientDisconnected) return;
      console.error(`[Cloud]: ${message.method} ${message.url?.split('?')[0]} failed:`, error);
      const { status, headers, body } = json({ message: 'The local cloud failed' }, 500);
      response.writeHead(status, { ...cors, ...headers }).end(body);
    }
  };
}
