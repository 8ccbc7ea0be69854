import { createHash } from 'node:crypto';
import type { Line, Scenario } from '../scenario/scenario.ts';
import { addressOf, headerValue, newToken, responseTo, userOf } from './sip-message.ts';
import type { SipSocket } from './sip-server.ts';
import { type SipRequest } from './telephony.model.ts';

/** A softphone that is ready for calls. */
export type Registration = { sipUser: string; contact: string; socket: SipSocket };

const expiresSecs = 300;
const realm = 'brevane';
const md5 = (text: string): string => createHash('md5').update(text).digest('hex');

/** Identifies a softphone by the user in its contact, which stays the same after a reconnect. */
const softphoneOf = (contact: string): string => userOf(contact);

/** Stores the current connection of each softphone. Every open window of a user has its own softphone. */
export class Registrar {
  private readonly registrations = new Map<string, Registration>();
  private readonly arrivals = new Map<string, PromiseWithResolvers<Registration>>();
  private readonly nonces = new Set<string>();
  private readonly scenario: Scenario;

  constructor(scenario: Scenario) {
    this.scenario = scenario;
  }

  /** Returns the open softphones of a line, the newest last. */
  softphones(sipUser: string): Registration[] {
    return [...this.registrations.values()].filter(
      (registration) => registration.sipUser === sipUser,
    );
  }

  /** Returns the softphone's registration. After a lost connection, waits until the softphone reconnects. */
  async waitForSoftphone(contact: string): Promise<Registration> {
    const softphone = softphoneOf(contact);
    const registration = this.registrations.get(softphone);
    if (registration) return registration;
    const arrival = this.arrivals.get(softphone) ?? Promise.withResolvers<Registration>();
    this.arrivals.set(softphone, arrival);
    return arrival.promise;
  }

  register(request: SipRequest, socket: SipSocket): void {
    const refuse = (status: number) => socket.send(responseTo(request, status));
    const sipUser = userOf(addressOf(headerValue(request, 'To')));
    const line = this.scenario.lines.get(sipUser);
    const userAgent = headerValue(request, 'User-Agent') ?? '';
    const isSoftphone = /^BV_(DESK|WP) \(Outcamp\)$/.test(userAgent);
    if (!line || !isSoftphone || headerValue(request, 'X-BV-tid') !== this.scenario.telephony.id) {
      return refuse(403);
    }
    if (!this.isAuthorized(request, line)) return this.challenge(request, socket);

    const contact = headerValue(request, 'Contact') ?? '';
    const isLeaving = /;expires=0\b/.test(contact);
    const registration = { sipUser, contact: addressOf(contact), socket };
    if (isLeaving) this.forget(registration);
    else this.remember(registration);
    const granted = contact.replace(/;expires=\d+/, '') + `;expires=${isLeaving ? 0 : expiresSecs}`;
    socket.send(
      responseTo(request, 200, { localTag: newToken(), headers: [['Contact', granted]] }),
    );
  }

  private remember(registration: Registration): void {
    const softphone = softphoneOf(registration.contact);
    const isNew = this.registrations.get(softphone)?.socket !== registration.socket;
    this.registrations.set(softphone, registration);
    if (isNew) void registration.socket.closed.then(() => this.forget(registration));
    this.arrivals.get(softphone)?.resolve(registration);
    this.arrivals.delete(softphone);
  }

  forget({ contact, socket }: Registration): void {
    const softphone = softphoneOf(contact);
    if (this.registrations.get(softphone)?.socket === socket) this.registrations.delete(softphone);
  }

  private challenge(request: SipRequest, socket: SipSocket): void {
    const nonce = newToken();
    this.nonces.add(nonce);
    const question = `Digest realm="${realm}", nonce="${nonce}", algorithm=MD5, qop="auth"`;
    const headers: [string, string][] = [['WWW-Authenticate', question]];
    socket.send(responseTo(request, 401, { localTag: newToken(), headers }));
  }

  private isAuthorized(request: SipRequest, { sipUser, sipPassword }: Line): boolean {
    const answer = headerValue(request, 'Authorization') ?? '';
    const field = (name: string) => new RegExp(`\\b${name}="?([^",]+)`).exec(answer)?.[1] ?? '';
    if (field('username') !== sipUser || !this.nonces.delete(field('nonce'))) return false;
    const secret = md5(`${sipUser}:${realm}:${sipPassword}`);
    const subject = md5(`${request.method}:${field('uri')}`);
    const parts = [secret, field('nonce'), field('nc'), field('cnonce'), field('qop'), subject];
    return md5(parts.join(':')) === field('response');
  }
}
