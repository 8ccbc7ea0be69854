/** Other processes can call these operations, so the single argument and the result must be JSON. */
export type Operations<T> = { [K in keyof T]: (argument: never) => unknown };

/** The operations for callers in another process, who get a promise from each. */
export type Remote<T extends Operations<T>> = {
  [K in keyof T]: (...given: Parameters<T[K]>) => Promise<Awaited<ReturnType<T[K]>>>;
};
