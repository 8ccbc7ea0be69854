import type { DevToolsSession, PausedRequest } from '../browser/devtools.ts';
import type { PageNavigation } from './page-navigation.ts';
import type { HeldRequest, Session } from './session.ts';

/**
 * Passes a page's requests to the session's protocol handler. If the handler forwards a request,
 * the browser sends it, and the handler gets a response without a body.
 */
export class PageRequests {
  private readonly page: DevToolsSession;
  private readonly session: Session;
  private readonly navigation: Pick<PageNavigation, 'letHostCancel' | 'storeHttpStatus'>;
  /** Called when the response to a forwarded request arrives. The keys are request ids. */
  private readonly forwardedRequests = new Map<string, (paused: PausedRequest) => void>();

  constructor(
    page: DevToolsSession,
    session: Session,
    navigation: Pick<PageNavigation, 'letHostCancel' | 'storeHttpStatus'>,
  ) {
    this.page = page;
    this.session = session;
    this.navigation = navigation;
  }

  /**
   * Handles a request that Chromium has paused. Chromium pauses each request before sending it, and
   * pauses some requests again when their response arrives.
   */
  async handle(paused: PausedRequest): Promise<void> {
    const { requestId, responseStatusCode, responseErrorReason } = paused;
    const hasResponse = responseStatusCode !== undefined || responseErrorReason !== undefined;
    if (hasResponse) {
      await this.handleResponse(paused);
      return;
    }
    const isCancelled = this.navigation.letHostCancel(paused);
    if (isCancelled)
      await this.page.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else await this.passToHandler(paused);
  }

  private async handleResponse(paused: PausedRequest): Promise<void> {
    const { requestId } = paused;
    this.navigation.storeHttpStatus(paused);
    const resolveForwardedRequest = this.forwardedRequests.get(requestId);
    if (resolveForwardedRequest) {
      this.forwardedRequests.delete(requestId);
      resolveForwardedRequest(paused);
    } else {
      await this.page.send('Fetch.continueRequest', { requestId });
    }
  }

  private async passToHandler(paused: PausedRequest): Promise<void> {
    const { requestId } = paused;
    const heldRequest: HeldRequest = {
      url: paused.request.url,
      forward: () => this.forward(requestId),
    };
    const answer = this.session.protocol.answer(toRequest(paused), heldRequest);
    const response = await answer?.catch(() => undefined); // The handler has logged its error.
    const hasHandler = answer !== undefined;
    const wasForwarded = heldRequest.forwardedResponse !== undefined;
    if (!hasHandler || wasForwarded) {
      await this.page.send('Fetch.continueRequest', { requestId });
    } else if (response) {
      await this.page.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: response.status,
        responseHeaders: [...response.headers].map(([name, value]) => ({ name, value })),
        body: Buffer.from(await response.arrayBuffer()).toString('base64'),
      });
    } else {
      await this.page.send('Fetch.failRequest', { requestId, errorReason: 'Failed' });
    }
  }

  /** Sends the page's request to the server. Resolves with the response, but without its body. */
  private forward(requestId: string): Promise<Response> {
    return new Promise((resolve, reject) => {
      this.forwardedRequests.set(requestId, (paused) => {
        const { responseStatusCode, responseErrorReason, responseHeaders = [] } = paused;
        if (responseErrorReason) {
          reject(new TypeError(`net::${errorName(responseErrorReason)}`));
          return;
        }
        const headers = responseHeaders.map(({ name, value }): [string, string] => [name, value]);
        resolve(new Response(null, { status: responseStatusCode, headers }));
      });
      this.page.send('Fetch.continueRequest', { requestId, interceptResponse: true }).catch(reject);
    });
  }
}

/** Converts a reason such as "ConnectionRefused" into "ERR_CONNECTION_REFUSED". */
export const errorName = (reason: string): string =>
  `ERR${reason.replace(/[A-Z]/g, (letter) => `_${letter}`)}`.toUpperCase();

function toRequest({ request }: PausedRequest): Request {
  const { url, method, headers, postDataEntries } = request;
  if (!postDataEntries) return new Request(url, { method, headers });
  // The body is a stream, so that it is decoded only if the handler reads it.
  const body = new ReadableStream(
    {
      pull(controller) {
        for (const { bytes = '' } of postDataEntries)
          controller.enqueue(Buffer.from(bytes, 'base64'));
        controller.close();
      },
    },
    { highWaterMark: 0 },
  );
  // A request with a stream as its body needs `duplex`, which is missing in the DOM types.
  return new Request(url, { method, headers, body, duplex: 'half' } as RequestInit);
}
