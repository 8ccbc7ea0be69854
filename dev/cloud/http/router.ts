/*
 * Maps a request to an answer. Handlers are registered with a method and a path, and the first
 * route that fits both handles the request. Handlers return answers, for which the helpers here
 * set status and headers, or throw a `Refusal`, which becomes a JSON answer. Other errors pass on
 * to the caller.
 */
import { type IncomingHttpHeaders, type OutgoingHttpHeaders } from 'node:http';

export type CloudRequest = {
  method: string;
  path: string;
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  body: Buffer;
  /** The scheme and host of the requested URL, such as "http://localhost:4300". */
  origin: string;
};

export type CloudAnswer = {
  status: number;
  headers: OutgoingHttpHeaders;
  body: string | Buffer;
};

export type Handler = (request: CloudRequest) => CloudAnswer | Promise<CloudAnswer>;

/** Thrown by a handler to respond with an error status. */
export class Refusal extends Error {
  readonly status: number;
  readonly body: unknown;

  constructor(status: number, body: unknown) {
    super(`refused with ${status}`);
    this.status = status;
    this.body = body;
  }
}

export const jsonText = (body: string, status = 200): CloudAnswer => ({
  status,
  headers: { 'content-type': 'application/json; charset=utf-8' },
  body,
});

/**
 * `JSON.stringify(undefined)` returns no string, so a missing value is sent as `null`.
 */
export const json = (value: unknown, status = 200): CloudAnswer =>
  jsonText(JSON.stringify(value ?? null), status);

export const html = (body: string, headers: OutgoingHttpHeaders = {}): CloudAnswer => ({
  status: 200,
  headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store', ...headers },
  body,
});

export const redirect = (location: string, headers: OutgoingHttpHeaders = {}): CloudAnswer => ({
  status: 302,
  headers: { location, 'cache-control': 'no-store', ...headers },
  body: '',
});

type Route = { method: string; pattern: RegExp; handler: Handler };

/** Escapes a path for a regular expression, except `*`, which is a wildcard in routes. */
export const escapePattern = (text: string): string => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

/** Routes can contain parameters, as in `/users/:id`. A final `*` matches the rest of the path. */
export class Router {
  private readonly routes: Route[] = [];

  on(method: string, path: string, handler: Handler): void {
    // Escaping comes first, because the next steps insert regex syntax that must stay intact.
    // `/users/:id` becomes `/users/(?<id>[^/]+)`, and the named groups become `params`.
    const pattern = escapePattern(path)
      .replace(/:(\w+)/g, '(?<$1>[^/]+)')
      .replace(/\*$/, '(?<rest>.*)');
    this.routes.push({ method, pattern: new RegExp(`^${pattern}/?$`), handler });
  }

  async answer(request: CloudRequest): Promise<CloudAnswer> {
    // Tells a wrong method (405) from an unknown path (404) once no route has fitted both.
    let isKnownPath = false;
    for (const { method, pattern, handler } of this.routes) {
      const match = pattern.exec(request.path);
      if (!match) continue;
      isKnownPath = true;
      if (method !== request.method) continue;
      // Decoding happens after matching, so an encoded slash stays within its parameter:
      // `/users/a%2Fb` gives the id `a/b`.
      const params = Object.entries(match.groups ?? {}).map(([name, value]) => [
        name,
        decodeURIComponent(value),
      ]);
      try {
        // Without `await`, the rejection of an async handler would skip this `catch`, and a
        // `Refusal` would reach the caller as an error.
        return await handler({ ...request, params: Object.fromEntries(params) });
      } catch (error) {
        if (error instanceof Refusal) return json(error.body, error.status);
        throw error;
      }
    }
    return isKnownPath
      ? json({ message: `${request.method} is not offered here` }, 405)
      : json({ message: `Nothing lives at ${request.path}` }, 404);
  }
}
