type GraphqlError = { extensions?: { code?: string; message?: string } };
export type GraphqlFailure = { response: { errors: GraphqlError[]; status?: number } };

export function hasGraphqlErrors(error: unknown): error is GraphqlFailure {
  const { response } = Object(error) as Partial<GraphqlFailure>;
  return Array.isArray(response?.errors);
}

export const hasExtensionsOnAllErrors = (error: unknown): error is GraphqlFailure =>
  hasGraphqlErrors(error) && error.response.errors.every(({ extensions }) => extensions);

/** Returns whether the backend refused the access token. A retry with a new token may succeed. */
export const isAuthNotAuthorized = ({ response }: GraphqlFailure): boolean =>
  response.errors.some(({ extensions }) => extensions?.code === 'AUTH_NOT_AUTHORIZED');
