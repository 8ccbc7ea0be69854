/*
 * Tests how the interceptor and `AuthService` obtain, renew, repeat and drop tokens, using a
 * mocked HTTP backend and the browser's local storage. `store` prepares saved tokens, `load` sends
 * a request that requires a token, and `next` picks up the request that is due, which the test
 * then answers. A test therefore keeps the promise of `load` and awaits it only after the answers.
 * The order of the answers mirrors the order in which the requests are sent.
 */
import {
  HTTP_INTERCEPTORS,
  HttpClient,
  HttpContext,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import {
  HttpTestingController,
  provideHttpClientTesting,
  type TestRequest,
} from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AuthInterceptor } from './auth.interceptor';
import { AuthService } from './auth.service';
import { REQUIRES_AUTH } from './requires-auth.model';

const url = 'https://backend.test/data';
const tokenUrl = 'https://backend.test/auth/token';
const inAnHour = () => new Date(Date.now() + 3_600_000);
/**
 * Saves a token in the format that the token services read. With `new Date()` as the expiry date,
 * the token has already expired when it is read.
 */
const store = (name: string, value: string, expDate = inAnHour()) =>
  localStorage.setItem(name, JSON.stringify({ value, expDate }));

let backend: HttpTestingController;
let logged: string[];

beforeEach(() => {
  localStorage.clear();
  logged = [];
  // Keeps only the first argument, the tag, by which the tests tell authorization errors from
  // others and count the entries.
  vi.spyOn(console, 'error').mockImplementation((tag) => void logged.push(tag));
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
    ],
  });
  backend = TestBed.inject(HttpTestingController);
});
afterEach(() => {
  // Restores the real timers even if a test with fake ones fails halfway.
  vi.useRealTimers();
  // Fails the test if a request was sent that no `expectOne` or `match` has picked up. This is how
  // the tests notice superfluous requests.
  backend.verify();
  vi.restoreAllMocks();
});

const load = () => {
  const context = new HttpContext().set(REQUIRES_AUTH, true);
  return firstValueFrom(TestBed.inject(HttpClient).get(url, { context }));
};
/** Waits until the token has been read, and returns the next request to the URL. */
const next = async (address = url): Promise<TestRequest> => {
  // The timer fires after the pending promise callbacks. Fake timers would hold it back, so the
  // test with fake timers calls `expectOne` itself.
  await new Promise((resolve) => setTimeout(resolve));
  return backend.expectOne(address);
};
const refuse = (request: TestRequest, status = 401) =>
  request.flush(null, { status, statusText: 'Refused' });
/**
 * Derives both tokens from one name: 'new' gives the access token 'new' and the refresh token
 * 'new-refresh', with a lifetime of 30 minutes.
 */
const grant = (request: TestRequest, name: string) =>
  request.flush({ access_token: name, refresh_token: `${name}-refresh`, expires_in: 1800 });
const bearer = ({ request }: TestRequest) => request.headers.get('Authorization');

it('refreshes an expired token only once for many requests, and encodes the refresh token', async () => {
  store('access-token', 'old', new Date());
  store('refresh-token', 'a+b/c=&d');
  const loads = Promise.all(Array.from({ length: 10 }, load));
  // `expectOne` throws if it finds more than one request, so this line also proves that ten loads
  // cause a single refresh.
  const refresh = await next(tokenUrl);
  expect(refresh.request.body).toBe('grant_type=refresh_token&refresh_token=a%2Bb%2Fc%3D%26d');
  grant(refresh, 'new');
  await new Promise((resolve) => setTimeout(resolve));
  const requests = backend.match(url);
  expect(requests.map(bearer)).toEqual(Array(10).fill('Bearer new'));
  for (const request of requests) request.flush(null);
  await loads;
});

it('uses the web token when the refresh token is refused', async () => {
  store('refresh-token', 'refused');
  store('web-token', 'web');
  const loading = load();
  // After this refusal, a second token request follows. It carries the web token in a header, not
  // in the body.
  refuse(await next(tokenUrl));
  const webTokenGrant = await next(tokenUrl);
  expect(webTokenGrant.request.body).toBe('grant_type=web_token');
  expect(webTokenGrant.request.headers.get('x-api-webtoken')).toBe('web');
  grant(webTokenGrant, 'new');
  const request = await next();
  expect(bearer(request)).toBe('Bearer new');
  request.flush('data');
  expect(await loading).toBe('data');
});

it.each([
  ['there is no token', () => {}, "WebTokenUrl isn't found"],
  [
    'the stored token is not valid JSON',
    () => localStorage.setItem('web-token', 'oops'),
    "WebTokenUrl isn't found",
  ],
])('reports the end of the session when %s', async (_, prepare, message) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  prepare();
  const ended = vi.fn();
  // Subscribes before the request, because `sessionEnded$` doesn't replay earlier emissions.
  TestBed.inject(AuthService).sessionEnded$.subscribe(ended);
  await expect(load()).rejects.toThrow(message);
  expect(ended).toHaveBeenCalled();
});

it('keeps the tokens when a refresh fails for another reason than a refused token', async () => {
  store('refresh-token', 'good');
  const ended = vi.fn();
  TestBed.inject(AuthService).sessionEnded$.subscribe(ended);
  const loading = load();
  // A server error doesn't mean that the refresh token is invalid. If it were deleted here, the
  // user would have to log in again after a passing failure.
  refuse(await next(tokenUrl), 500);
  await expect(loading).rejects.toMatchObject({ status: 500 });
  expect(localStorage.getItem('refresh-token')).toContain('good');
  expect(ended).not.toHaveBeenCalled();
});

it('requests a new token again after the response to the first attempt was lost', async () => {
  vi.useFakeTimers();
  store('refresh-token', 'good');
  // Attaches the expectation before the time advances, so that the rejection already has a handler
  // when it occurs.
  const failure = expect(load()).rejects.toThrow('Timeout');
  await vi.advanceTimersByTimeAsync(0);
  backend.expectOne(tokenUrl);
  // Goes well past the 30 seconds after which `AuthBackendService` gives up waiting.
  await vi.advanceTimersByTimeAsync(60_000);
  await failure;
  vi.useRealTimers();

  // The same refresh token gives the same request key. This load can only finish if the lost
  // request has left the map of pending requests.
  const loading = load();
  grant(await next(tokenUrl), 'new');
  (await next()).flush('data');
  expect(await loading).toBe('data');
});

it('retries a refused request once, with a new token', async () => {
  store('access-token', 'refused');
  store('refresh-token', 'refresh');
  const loading = load();
  refuse(await next());
  grant(await next(tokenUrl), 'new');
  const second = await next();
  expect(bearer(second)).toBe('Bearer new');
  // The retry is used up, so this 401 reaches the caller. The single log entry shows that the
  // first refusal wasn't logged.
  refuse(second);
  await expect(loading).rejects.toMatchObject({ status: 401 });
  expect(logged).toEqual(['[AuthInterceptor]: Auth error']);
});

it('keeps a token that was stored while a request with the old token was in flight', async () => {
  store('access-token', 'old');
  const loading = load();
  const first = await next();
  // Imitates another window that renews the token during the request. Only 'old' may be flushed,
  // so the retry finds 'new' and needs no token request.
  store('access-token', 'new');
  refuse(first);
  const second = await next();
  expect(bearer(second)).toBe('Bearer new');
  second.flush(null);
  await loading;
});

it("doesn't retry a forbidden request, and adds no token to requests that need none", async () => {
  store('access-token', 'good');
  const loading = load();
  refuse(await next(), 403);
  await expect(loading).rejects.toMatchObject({ status: 403 });
  expect(logged).toEqual(['[AuthInterceptor]:']);

  // This request doesn't set `REQUIRES_AUTH`, so the interceptor passes it on unchanged although a
  // valid token is stored.
  TestBed.inject(HttpClient).get(url).subscribe();
  const open = await next();
  expect(bearer(open)).toBeNull();
  open.flush(null);
});

it('still sends a request from just before a log-out, but none from after it', async () => {
  store('web-token', 'web');
  store('access-token', 'old');
  // Makes `AuthService` remember the login as its own. Otherwise `last` would have to check the
  // login after receiving its token and then ask for a token again, when none is left.
  const first = load();
  (await next()).flush(null);
  await first;
  const last = load();
  // The login now reads as null, which `AuthService` doesn't take for a login by somebody else.
  // The request that has already begun may therefore still use 'old'.
  TestBed.inject(AuthService).forgetTokens();
  const request = await next();
  expect(bearer(request)).toBe('Bearer old');
  request.flush(null);
  await last;
  await expect(load()).rejects.toThrow();
});

it('uses a new token that no longer fits into the full storage', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  store('access-token', 'old', new Date());
  store('refresh-token', 'refresh');
  const loading = load();
  const refresh = await next(tokenUrl);
  // Replaced only now, because `store` needs the working method above.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The storage is full', 'QuotaExceededError');
  });
  grant(refresh, 'new');
  const request = await next();
  expect(bearer(request)).toBe('Bearer new');
  request.flush(null);
  await loading;
  // The token couldn't be saved, yet a second call returns it without a further token request.
  expect(await TestBed.inject(AuthService).getAccessToken()).toBe('new');
});

it('deletes the old tokens when it receives a new web token', async () => {
  store('access-token', 'old');
  store('refresh-token', 'old');
  // If the old refresh token survived this call, the next token request would send it instead of
  // the new web token.
  TestBed.inject(AuthService).updateWebToken('new');
  const loading = load();
  const webTokenGrant = await next(tokenUrl);
  expect(webTokenGrant.request.headers.get('x-api-webtoken')).toBe('new');
  grant(webTokenGrant, 'fresh');
  (await next()).flush(null);
  await loading;
});

describe('after a login in another window', () => {
  const configUrl = 'https://backend.test/config';
  // Leaves the shared storage as a login in another window does: with a new web token and without
  // the previous access and refresh tokens.
  const logInElsewhere = (name: string) => {
    localStorage.removeItem('access-token');
    localStorage.removeItem('refresh-token');
    store('web-token', name);
  };
  // Answers the request by which `AuthService` finds out whose token it has received. The
  // `userGuid` is compared with the `UserGuid` of the page.
  const answerOwner = (request: TestRequest, userGuid: string) => {
    expect(bearer(request)).toBe('Bearer new');
    request.flush({ authInfo: {}, profile: { userGuid }, accessControl: {} });
  };
  // Opens the page as Marcus.
  beforeEach(async () => {
    store('web-token', 'marcus');
    store('access-token', 'old');
    const loading = load();
    (await next()).flush(null);
    await loading;
    // Set only after the first load, whose login was therefore accepted without asking for its
    // owner. Later logins are compared with this user.
    TestBed.inject(AuthService).updateConfig({ UserGuid: 'marcus' });
  });

  it('keeps sending requests if the user is the same, and checks that only once', async () => {
    logInElsewhere('marcus again');
    // Both loads need a token and its owner, but they share one token request and one owner
    // request.
    const loads = Promise.all([load(), load()]);
    grant(await next(tokenUrl), 'new');
    answerOwner(await next(configUrl), 'marcus');
    await new Promise((resolve) => setTimeout(resolve));
    const requests = backend.match(url);
    expect(requests.map(bearer)).toEqual(['Bearer new', 'Bearer new']);
    for (const request of requests) request.flush(null);
    await loads;
    // The owner of this login is remembered by now, so the request goes out without another check.
    const later = load();
    (await next()).flush(null);
    await later;
  });

  it("sends no request with another user's token until its own user logs in again", async () => {
    const ended = vi.fn();
    TestBed.inject(AuthService).sessionEnded$.subscribe(ended);
    logInElsewhere('nora');
    const loading = load();
    grant(await next(tokenUrl), 'new');
    answerOwner(await next(configUrl), 'nora');
    await expect(loading).rejects.toThrow('Somebody else has logged in');
    // Fails without sending anything, because the login is already known to be another user's. It
    // still emits `sessionEnded$`, which makes two emissions.
    await expect(load()).rejects.toThrow('Somebody else has logged in');
    expect(ended).toHaveBeenCalledTimes(2);

    logInElsewhere('marcus again');
    const later = load();
    grant(await next(tokenUrl), 'new');
    answerOwner(await next(configUrl), 'marcus');
    (await next()).flush(null);
    await later;
  });

  it('can find out who has logged in before the page sends its next request', async () => {
    const service = TestBed.inject(AuthService);
    // Sends no request, because the load in `beforeEach` has already marked this login as the
    // page's own.
    await service.identifyCurrentLogin();
    expect(service.hasOtherUserLoggedIn()).toBe(false);
    logInElsewhere('nora');
    const recognition = service.identifyCurrentLogin();
    grant(await next(tokenUrl), 'new');
    answerOwner(await next(configUrl), 'nora');
    await recognition;
    expect(service.hasOtherUserLoggedIn()).toBe(true);
  });

  it('neither stores nor uses tokens that it requested before that login', async () => {
    // The expired token makes the load start a refresh, which is still open when the other login
    // happens.
    store('access-token', 'old', new Date());
    store('refresh-token', 'refresh');
    const loading = load();
    const refresh = await next(tokenUrl);
    logInElsewhere('nora');
    // This answer belongs to the previous login. `AuthService` sees that the login has changed
    // meanwhile, discards 'late' and starts again with the new web token.
    grant(refresh, 'late');
    const webTokenGrant = await next(tokenUrl);
    expect(webTokenGrant.request.headers.get('x-api-webtoken')).toBe('nora');
    expect(localStorage.getItem('access-token')).toBeNull();
    grant(webTokenGrant, 'new');
    answerOwner(await next(configUrl), 'nora');
    await expect(loading).rejects.toThrow('Somebody else has logged in');
  });

  it('checks the user again with a new token if the first one is refused', async () => {
    logInElsewhere('marcus again');
    const loading = load();
    grant(await next(tokenUrl), 'refused');
    // The owner stays unknown after this 401. `AuthService` flushes the token and passes the error
    // on, and the second attempt requests both the token and its owner again.
    refuse(await next(configUrl));
    grant(await next(tokenUrl), 'new');
    answerOwner(await next(configUrl), 'marcus');
    (await next()).flush(null);
    await loading;
  });
});
