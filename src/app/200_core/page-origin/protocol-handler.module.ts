import { net, type Protocol, type WebContents } from 'electron';
import { environment } from '../../environment';
import type { PageRecord } from '../../environment.model';
import { isUnder, mapPath } from './origin.model';

const { internalOrigin, protocol: scheme } = environment.application;
const tag = '[ProtocolHandlerModule.ApplicationProtocolHandle';

/** Passes on every chunk that is present: the platform may put empty ones between them. */
export function getFilteredReadableStream<T>(body: ReadableStream<T>): ReadableStream<T> {
  return body.pipeThrough(
    new TransformStream<T, T>({
      transform: (chunk, controller) => {
        if (chunk != null) controller.enqueue(chunk);
      },
    }),
  );
}

/** Serves the internal origin from a page's folder, for the browsing session of one window. */
export class ProtocolHandlerModule {
  private readonly protocol: Protocol;

  constructor(
    contents: WebContents,
    private readonly page: PageRecord,
  ) {
    this.protocol = contents.session.protocol;
    this.protocol.handle(scheme, (request) => this.applicationProtocolHandle(request));
  }

  destroy(): void {
    if (this.protocol.isProtocolHandled(scheme)) this.protocol.unhandle(scheme);
  }

  private applicationProtocolHandle(request: Request): Promise<Response> {
    return isUnder(request.url, internalOrigin)
      ? this.serveFile(request.url)
      : this.passOn(request);
  }

  private async serveFile(address: string): Promise<Response> {
    try {
      const file = mapPath(address, this.page);
      const response = await net.fetch(file).catch((error: unknown) => {
        if (!String(error).includes('net::ERR_FAILED')) throw error;
        console.error(`${tag} #0]:`, String(error), file);
        return net.fetch(file);
      });
      // By its extension alone the platform would not know it for a script.
      const isScript = new URL(file).pathname.endsWith(environment.browserConfigName);
      return isScript
        ? new Response(response.body, { headers: { 'content-type': 'text/javascript' } })
        : response;
    } catch (error) {
      console.error(`${tag} #1]:`, address, String(error));
      throw error;
    }
  }

  /** All of the page's traffic comes through here, so both bodies stay streams. */
  private async passOn(request: Request): Promise<Response> {
    const { body } = request;
    const streamed = body && { body: getFilteredReadableStream(body), duplex: 'half' };
    try {
      return await net.fetch(request, { bypassCustomProtocolHandlers: true, ...streamed });
    } catch (error) {
      console.error(`${tag} #${body ? 3 : 2}]:`, request.url);
      throw error;
    }
  }
}
