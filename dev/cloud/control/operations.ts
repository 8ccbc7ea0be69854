import { json, type Router } from '../http/router.ts';
import { type Operations, type Remote } from './operations.model.ts';

/** Serves each operation as `POST prefix/NAME` with its argument as the JSON body. */
export function serveOperations<T extends Operations<T>>(
  router: Router,
  prefix: string,
  operations: T,
): void {
  for (const [name, operation] of Object.entries<(argument: never) => unknown>(operations)) {
    router.on('POST', `${prefix}/${name}`, async ({ body }) => {
      const argument = body.length > 0 ? JSON.parse(body.toString('utf8')) : undefined;
      return json(await operation(argument as never));
    });
  }
}

/** Returns an object that calls the operations of a simulated cloud in another process. */
export function connectOperations<T extends Operations<T>>(address: string): Remote<T> {
  const call = (name: string) => async (argument?: unknown) => {
    const response = await fetch(`${address}/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(argument) ?? '',
    });
    if (!response.ok) throw new Error(`${name} answered ${response.status}`);
    return response.json();
  };
  const target = {} as Remote<T>;
  return new Proxy(target, {
    // With a `then` method, `await` would treat the proxy as a promise.
    get: (_, name) => (typeof name === 'string' && name !== 'then' ? call(name) : undefined),
  });
}
