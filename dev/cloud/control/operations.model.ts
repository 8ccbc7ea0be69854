/** Other processes can call these operations, so the argument and the result must be JSON. */
export type Operations<T> = { [K in keyof T]: (argument: never) => unknown };

/** The operations as another process sees them: each call returns a promise. */
export type Remote<T extends Operations<T>> = {
  [K in keyof T]: (...given: Parameters<T[K]>) => Promise<Awaited<ReturnType<T[K]>>>;
};
