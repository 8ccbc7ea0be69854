/*
 * Tests how the chat identification is cached in `sessionStorage` and how the controller drives
 * the chat widget. The API service and the config query are fakes, so no request leaves the test.
 * The identification cases count calls to the fake API, while the last case records the calls made
 * to a fake widget. Stored data, the widget global and added scripts outlive a test, so they are
 * removed after each one.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { HubspotChatApiService } from './hubspot-chat-api.service';
import { HUBSPOT_CHAT_SETTINGS_KEY, HubspotChatSettings } from './hubspot-chat-settings';
import { HubspotChatController } from './hubspot-chat.controller';

const identification = { token: 'secret', email: 'ann@brevane.example' };
const hour = 3_600_000;

/**
 * The default mock is created anew for each call, so call counts don't carry over between tests.
 * Call this before the first `inject`, because the providers can't be changed afterwards.
 */
function setUp(getHubspotChatSettings = vi.fn(async () => identification)) {
  TestBed.configureTestingModule({
    providers: [
      fake(HubspotChatApiService, { getHubspotChatSettings }),
      fake(ConfigStateQuery, {}),
    ],
  });
  return getHubspotChatSettings;
}

afterEach(() => {
  sessionStorage.clear();
  delete window.HubSpotConversations;
  document.querySelectorAll('script[data-loader], #hs-analytics').forEach((it) => it.remove());
});

// The last column is the expected number of requests. At 11.9 hours, the age is 42,840,000 ms and
// below the limit of 43,200,000 ms. At exactly 12 hours, the `<` comparison fails, so the
// identification counts as expired.
it.each([
  ['a valid identification', { exp: Date.now() - 11.9 * hour, data: identification }, 0],
  ['an expired identification', { exp: Date.now() - 12 * hour, data: identification }, 1],
  [
    'an identification without a token',
    { exp: Date.now(), data: { ...identification, token: '' } },
    1,
  ],
])(
  'loads the identification only if needed, with %s in the storage',
  async (_, stored, requests) => {
    const getHubspotChatSettings = setUp();
    sessionStorage.setItem(HUBSPOT_CHAT_SETTINGS_KEY, JSON.stringify(stored));
    const settings = TestBed.inject(HubspotChatSettings);
    expect(await settings.getSettings()).toEqual(identification);
    // The second call must not add a request, even if the first one had to load the
    // identification.
    expect(await settings.getSettings()).toEqual(identification);
    expect(getHubspotChatSettings).toHaveBeenCalledTimes(requests);
  },
);

it("returns null if the identification can't be loaded, and tries again the next time", async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const refuse = async () => Promise.reject(new Error('offline'));
  const getHubspotChatSettings = setUp(vi.fn(refuse));
  const settings = TestBed.inject(HubspotChatSettings);
  expect(await settings.getSettings()).toBeNull();
  expect(await settings.getSettings()).toBeNull();
  // Two calls make two requests, so a failed load isn't remembered as a result.
  expect(getHubspotChatSettings).toHaveBeenCalledTimes(2);
});

it('adds no script for an account id that is not a number', () => {
  setUp();
  const controller = TestBed.inject(HubspotChatController);
  // The id becomes part of script URLs. With this one, `/analytics/1/../2.js` would resolve to
  // `/analytics/2.js`, another account's script.
  controller.appendChatLoader('1/../2', identification);
  expect(document.getElementById('hubspot-messages-loader')).toBeNull();
  expect(window.hsConversationsSettings?.identificationToken).toBe('secret');
});

it('loads a closed chat again when it is opened, and ignores messages from other origins', () => {
  setUp();
  const controller = TestBed.inject(HubspotChatController);
  expect(controller.command('open')).toBe(false);

  let isLoaded = false;
  const calls: string[] = [];
  // The default value is read at the time of each call, so `open`, `close` and `refresh` leave
  // `isLoaded` as it is.
  const recordCall = (name: string, loaded = isLoaded) => {
    calls.push(name);
    isLoaded = loaded;
  };
  const widget = {
    status: () => ({ loaded: isLoaded }),
    load: () => recordCall('load', true),
    remove: () => recordCall('remove', false),
    open: () => recordCall('open'),
    close: () => recordCall('close'),
    refresh: () => recordCall('refresh'),
  };
  window.HubSpotConversations = { widget };
  controller.command('open');
  controller.command('open');
  const data = JSON.stringify({
    type: 'external-api-event',
    data: { eventType: 'widgetClosed' },
  });
  // Both messages have the same data, but only the second origin is in `chatWidgetOrigins`.
  for (const origin of ['https://evil.example', 'https://app.hubspot.com']) {
    window.dispatchEvent(new MessageEvent('message', { origin, data }));
  }
  controller.command('open');
  // The first command loads the widget before opening it, and the second only opens it. After the
  // `widgetClosed` event, the widget is removed and loaded again before it opens.
  expect(calls).toEqual(['load', 'open', 'open', 'remove', 'load', 'open']);
});
