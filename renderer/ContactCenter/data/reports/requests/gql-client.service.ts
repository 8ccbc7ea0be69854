import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { AuthService } from '@core/auth/auth.service';
import {
  type GraphqlFailure,
  hasExtensionsOnAllErrors,
  isAuthNotAuthorized,
} from '@core/http/graphql-errors.model';
import { authorized } from '@core/http/rest-api.service';
import { firstValueFrom } from 'rxjs';
import type { GqlQuery } from './gql-query.model';

type Answer = { data?: unknown; errors?: GraphqlFailure['response']['errors'] };

/**
 * The message contains only error codes, because the error texts can quote what the user searched
 * for, and this must not be logged.
 */
class GqlError extends Error implements GraphqlFailure {
  override readonly name = 'GqlError';
  readonly response: GraphqlFailure['response'];

  constructor(response: GraphqlFailure['response']) {
    const codes = response.errors.map(({ extensions }) => extensions?.code ?? 'unknown');
    super(`status ${response.status}, codes: ${codes.join(', ')}`);
    this.response = response;
  }
}

/** Sends GraphQL queries with the user's access token. */
@Service()
export class GqlClient {
  private readonly authService = inject(AuthService);
  private readonly httpClient = inject(HttpClient);

  async request<Data>(url: string, query: GqlQuery): Promise<Data> {
    try {
      return await this.send(url, query);
    } catch (error) {
      const isTokenRefused = hasExtensionsOnAllErrors(error) && isAuthNotAuthorized(error);
      if (!isTokenRefused) throw error;
      this.authService.flushAccessToken();
      return await this.send(url, query);
    }
  }

  private async send<Data>(url: string, query: GqlQuery): Promise<Data> {
    const { data, errors, status } = await this.post(url, query);
    if (errors?.length || !data) throw new GqlError({ errors: errors ?? [], status });
    return data as Data;
  }

  private async post(url: string, query: GqlQuery): Promise<Answer & { status: number }> {
    try {
      const answer = await firstValueFrom(this.httpClient.post<Answer>(url, query, authorized));
      return { ...answer, status: 200 };
    } catch (error) {
      // If the service refuses a query with an HTTP error status, the body still contains the list
      // of errors.
      const hasErrorList = error instanceof HttpErrorResponse && Array.isArray(error.error?.errors);
      if (!hasErrorList) throw error;
      return { errors: error.error.errors, status: error.status };
    }
  }
}
