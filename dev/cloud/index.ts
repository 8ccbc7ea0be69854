/*
 * Assembles the local cloud and starts its servers. One scenario holds the state that the HTTP
 * routes, the realtime hub and the telephony share, so a change made through one can show up in
 * the others. Routes are registered first, then the servers start to listen, and the returned
 * addresses use the ports they really got. The control API has a router of its own and is also
 * returned for direct calls in the same process.
 */
import { randomBytes } from 'node:crypto';
import { createServer } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { join } from 'node:path';
import { addBackendRoutes } from './backend/backend.ts';
import { Tokens } from './backend/tokens.ts';
import { type Certificate, createCertificate } from './certificate.ts';
import { addApplicationRoutes } from './console/application.ts';
import { addConsoleRoutes } from './console/console.ts';
import { type CloudControl, createControl } from './control/control.ts';
import { serveOperations } from './control/operations.ts';
import { listen } from './http/listen.ts';
import { Router } from './http/router.ts';
import { createListener } from './http/server.ts';
import { Traffic } from './http/traffic.ts';
import { addPartnerRoutes } from './partners/partners.ts';
import { RealtimeHub } from './realtime/hub.ts';
import { sendStatusesOnPresence, mayAttach, publishEvents } from './realtime/publisher.ts';
import { addReportRoutes } from './reports/reports.ts';
import { type Scenario } from './scenario/scenario.ts';
import { setOffline } from './scenario/status-changes.ts';
import { createScenario, type ScenarioName } from './scenario/scenarios.ts';
import { createBrowserSwitches } from './switches.ts';
import { startTelephony } from './telephony/index.ts';
import { type TelephonyControl } from './telephony/telephony.model.ts';

export type CloudOptions = {
  /** 0, the default, picks any free port. */
  port?: number;
  securePort?: number;
  /** The ports of the two SIP proxies. */
  telephonyPorts?: [number, number];
  scenario?: ScenarioName;
  /** Signs the tokens. Logins survive a restart of the cloud only if the key stays the same. */
  tokenKey?: string;
  /** The folder with the built page, which the cloud serves at /ContactCenter/. */
  pageFolder?: string;
};

export type Cloud = {
  /** The URL for ordinary browsers, such as "http://localhost:4300". */
  address: string;
  secureAddress: string;
  /** Command-line switches that make Chromium resolve the service's host names to this cloud. */
  switches: string[];
  /** Browsers that run with `switches` trust this certificate on every port. */
  certificate: Certificate;
  /**
   * The same object that the routes work on, not a snapshot.
   */
  scenario: Scenario;
  control: CloudControl;
  telephony: TelephonyControl;
  stop(): Promise<void>;
};

/**
 * Resolved from this module's folder, so the working directory doesn't matter.
 */
const builtPage = join(import.meta.dirname, '../../dist/app/renderer/ContactCenter');

export async function startCloud(options: CloudOptions = {}): Promise<Cloud> {
  const scenario = createScenario(options.scenario ?? 'company');
  const tokens = new Tokens(options.tokenKey ?? randomBytes(32).toString('hex'));
  const service = { router: new Router(), scenario, tokens };
  addConsoleRoutes(service);
  addApplicationRoutes(service, options.pageFolder ?? builtPage);
  addBackendRoutes(service);
  addReportRoutes(service);

  addPartnerRoutes(service);

  // The explicit type is needed because `onEnter` refers to `hub` within its own initializer. That
  // callback must not run before the constructor has returned.
  const hub: RealtimeHub = new RealtimeHub({
    readToken: (token) => tokens.read('realtime', token),
    mayAttach: (userGuid, channel) => mayAttach(scenario, userGuid, channel),
    onEnter: (userGuid, channel) => sendStatusesOnPresence(scenario, hub, userGuid, channel),
    onLeave: (userGuid) => setOffline(scenario, userGuid),
  });
  publishEvents(scenario, hub);

  const traffic = new Traffic();
  const control = createControl(service, traffic, hub);
  // Kept apart from the service's router, so that a traffic rule for `*` can't block the requests
  // that would remove it.
  const controlRouter = new Router();
  serveOperations(controlRouter, '/_control', control);

  const certificate = await createCertificate();
  const telephony = await startTelephony(scenario, certificate, options.telephonyPorts);
  serveOperations(controlRouter, '/_control/telephony', telephony.control);
  const listener = createListener(service.router, controlRouter, traffic);
  const server = createServer(listener);
  // Both servers share one listener, and thus the same routes, rules and request log.
  const secureServer = createSecureServer(certificate, listener);
  for (const each of [server, secureServer]) {
    // Node emits `upgrade` instead of `request` for WebSocket handshakes, so they bypass
    // `listener` and its traffic rules.
    each.on('upgrade', (request, socket, head) => hub.upgrade(request, socket, head));
  }
  // The real port is known only once the server listens. With port 0, the system picks it.
  const plain = await listen(server, options.port ?? 0);
  const secure = await listen(secureServer, options.securePort ?? 0);
  return {
    address: `http://localhost:${plain.port}`,
    secureAddress: `https://localhost:${secure.port}`,
    switches: createBrowserSwitches(secure.port, certificate.publicKeyHash),
    certificate,
    scenario,
    control,
    telephony: telephony.control,
    stop: async () => {
      // Ends running delays first. Otherwise a request held for 60 seconds would keep its timer,
      // and thereby the process, alive after the servers have closed.
      traffic.removeRules();
      hub.stop();
      await Promise.all([plain.close(), secure.close(), telephony.stop()]);
    },
  };
}
