/*
 * Tests when `GqlClient` repeats a request, against a fake HTTP client that plays back prepared
 * answers. A refused access token leads to one more attempt with a new token, whether the refusal
 * comes with a normal or an error status. Other failures must reach the caller at once.
 */
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth.service';
import { fake } from '@core/testing/fake';
import { of, throwError } from 'rxjs';
import { GqlClient } from './gql-client.service';

const refusal = (code: string) => ({ errors: [{ extensions: { code } }] });
const expired = refusal('AUTH_NOT_AUTHORIZED');
const data = { calllog: { items: [] } };

function setUp(answers: object[]) {
  const post = vi.fn(() => {
    // Each attempt uses up one answer. An `HttpErrorResponse` is thrown, and other objects arrive
    // as the response body.
    const answer = answers.shift();
    return answer instanceof HttpErrorResponse ? throwError(() => answer) : of(answer);
  });
  const flushAccessToken = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpClient, useValue: { post } },
      fake(AuthService, { flushAccessToken }),
    ],
  });
  const request = () => TestBed.inject(GqlClient).request('/log', { query: '', variables: {} });
  return { request, post, flushAccessToken };
}

it.each<[string, object]>([
  ['refuses the old one', expired],
  [
    'refuses the old one with an error status',
    new HttpErrorResponse({ status: 403, error: expired }),
  ],
])('repeats the request with a new access token if the request log %s', async (_, answer) => {
  const { request, flushAccessToken } = setUp([answer, { data }]);
  expect(await request()).toBe(data);
  expect(flushAccessToken).toHaveBeenCalledOnce();
});

// The number counts the first attempt too: 2 means a single repetition, 1 means none.
it.each<[string, object[], number]>([
  ['the new token is refused as well', [expired, expired], 2],
  ['the request is invalid', [refusal('INVALID')], 1],
  ['the request log is down', [new HttpErrorResponse({ status: 503 })], 1],
])('fails if %s', async (_, answers, count) => {
  const { request, post } = setUp(answers);
  await expect(request()).rejects.toThrow();
  expect(post).toHaveBeenCalledTimes(count);
});
