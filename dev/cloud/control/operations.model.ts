/** Operations take at most one JSON value and return one, so that other processes can call them. */
export type Operations<T> = { [K in keyof T]: (argument: never) => unknown };

/** The operations as another process calls them. */
export type Remote<T extends Operations<T>> = {
  [K in keyof T]: (...given: Parameters<T[K]>) => Promise<Awaited<ReturnType<T[K]>>>;
};
