import { net, type Protocol, type WebContents } from 'electron';
import { environment } from '../../environment';
import type { PageRecord } from '../../environment.model';
import { isUnder, mapPath } from './origin.model';

const { internalOrigin, protocol: scheme } = environment.application;
const tag = '[ProtocolHandlerModule.ApplicationProtocolHandle';

/** Copies the stream without null and undefined chunks, which Electron may insert. */
export function getFilteredReadableStream<T>(body: ReadableStream<T>): ReadableStream<T> {
  return body.pipeThrough(
    new TransformStream<T, T>({
      transform: (chunk, controller) => {
        if (chunk != null) controller.enqueue(chunk);
      },
    }),
  );
}

/**
 * Serves the page's files from the disk under an https origin that exists only inside the
 * application. Each window's session needs its own handler.
 */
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
      : this.forwardRequest(request);
  }

  private async serveFile(address: string): Promise<Response> {
    try {
      const file = mapPath(address, this.page);
      const response = await this.fetchFile(file);
      const isConfigScript = new URL(file).pathname.endsWith(environment.browserConfigName);
      if (!isConfigScript) return response;
      // Electron doesn't know that `app.config` is a script.
      return new Response(response.body, { headers: { 'content-type': 'text/javascript' } });
    } catch (error) {
      console.error(`${tag} #1]:`, address, String(error));
      throw error;
    }
  }

  /** Retries once after the generic error "ERR_FAILED". */
  private fetchFile(file: string): Promise<Response> {
    return net.fetch(file).catch((error: unknown) => {
      const canRetry = String(error).includes('net::ERR_FAILED');
      if (!canRetry) throw error;
      console.error(`${tag} #0]:`, String(error), file);
      return net.fetch(file);
    });
  }

  /**
   * Forwards a request to its server. Bodies are streamed instead of copied into memory, because
   * all of the page's uploads and downloads pass through here.
   */
  private async forwardRequest(request: Request): Promise<Response> {
    const { body } = request;
    const streamedBody = body && { body: getFilteredReadableStream(body), duplex: 'half' };
    try {
      return await net.fetch(request, { bypassCustomProtocolHandlers: true, ...streamedBody });
    } catch (error) {
      console.error(`${tag} #${body ? 3 : 2}]:`, request.url);
      throw error;
    }
  }
}
