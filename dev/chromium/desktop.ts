import { createServer } from 'node:http';
import { text } from 'node:stream/consumers';

/**
 * What the operating system would show or keep for the application, and what a person can do there. Each part of
 * this folder adds its own; the control door opens them to tests.
 */
const views = new Map<string, () => unknown>();
const acts = new Map<string, (value: string) => unknown>();

export const addView = (name: string, view: () => unknown): void => void views.set(name, view);
export const addAct = (name: string, act: (value: string) => unknown): void =>
  void acts.set(name, act);

/** The port of the control door; with it, a test stands at the desktop instead of a person. */
const port = process.env['BREVANE_DESKTOP_PORT'];
export const isUnderTest = port !== undefined;

/** `GET /` reads every view as JSON, `POST /NAME` does the act with the body as its value. */
export function openControlDoor(): void {
  if (port === undefined) return;
  createServer(async (request, response) => {
    try {
      const name = request.url?.slice(1) ?? '';
      if (request.method === 'POST') {
        const act = acts.get(name);
        if (!act) throw new Error(`There is no act "${name}".`);
        await act(await text(request));
      }
      const state = Object.fromEntries([...views].map(([key, view]) => [key, view()]));
      response.setHeader('content-type', 'application/json').end(JSON.stringify(state));
    } catch (error) {
      response.writeHead(400).end(String(error));
    }
  })
    .listen(Number(port), '127.0.0.1')
    .unref();
}
