/*
 * Registers softphones by SIP digest authentication and remembers the socket on which each can be
 * reached. A first REGISTER gets a challenge with a nonce, and the repeated request must answer it
 * before the registration is stored. Registrations are keyed by the contact's user name, so a
 * reconnected softphone replaces its old entry. Code that needs a softphone during a lost
 * connection waits on a promise, which the next registration resolves.
 */
import { createHash } from 'node:crypto';
import type { Line, Scenario } from '../scenario/scenario.ts';
import { addressOf, headerValue, newToken, createResponse, userOf } from './sip-message.ts';
import type { SipSocket } from './sip-server.ts';
import { type SipRequest } from './telephony.model.ts';

/** A softphone that is ready for calls. */
export type Registration = { sipUser: string; contact: string; socket: SipSocket };

const expiresSecs = 300;
const realm = 'brevane';
const md5 = (text: string): string => createHash('md5').update(text).digest('hex');

/** Identifies a softphone by the user name in its contact address, which survives a reconnect. */
const softphoneIdOf = (contact: string): string => userOf(contact);

/** Stores the current connection of each softphone. Every open window has its own softphone. */
export class Registrar {
  private readonly registrations = new Map<string, Registration>();
  /**
   * Holds one promise for each softphone that someone is waiting for. An entry is removed as soon
   * as the softphone registers.
   */
  private readonly pendingRegistrations = new Map<string, PromiseWithResolvers<Registration>>();
  /**
   * Nonces that were sent in a challenge and not yet used in an answer.
   */
  private readonly nonces = new Set<string>();
  private readonly scenario: Scenario;

  constructor(scenario: Scenario) {
    this.scenario = scenario;
  }

  /** Returns the open softphones of a line, newest last. */
  softphones(sipUser: string): Registration[] {
    // A map keeps a key's place when its value is replaced, so a softphone that merely renews its
    // registration doesn't move to the end.
    return [...this.registrations.values()].filter(
      (registration) => registration.sipUser === sipUser,
    );
  }

  /** Returns the softphone's registration. If the connection was lost, waits until it is back. */
  async waitForSoftphone(contact: string): Promise<Registration> {
    const softphoneId = softphoneIdOf(contact);
    const registration = this.registrations.get(softphoneId);
    if (registration) return registration;
    // Callers that wait for the same softphone share one promise, so a single registration wakes
    // them all. The promise has no time limit and stays pending until the softphone is back.
    const pendingRegistration =
      this.pendingRegistrations.get(softphoneId) ?? Promise.withResolvers<Registration>();
    this.pendingRegistrations.set(softphoneId, pendingRegistration);
    return pendingRegistration.promise;
  }

  register(request: SipRequest, socket: SipSocket): void {
    const refuse = (status: number) => socket.send(createResponse(request, status));
    const sipUser = userOf(addressOf(headerValue(request, 'To')));
    const line = this.scenario.lines.get(sipUser);
    const userAgent = headerValue(request, 'User-Agent') ?? '';
    const isSoftphone = /^BV_(DESK|WP) \(Outcamp\)$/.test(userAgent);
    const isOurTenant = headerValue(request, 'X-BV-tid') === this.scenario.telephony.id;
    // Unknown lines, applications and tenants are refused before the password check, because a
    // challenge would only make them try again.
    if (!line || !isSoftphone || !isOurTenant) return refuse(403);
    if (!this.isAuthorized(request, line)) return this.challenge(request, socket);

    const contact = headerValue(request, 'Contact') ?? '';
    // A softphone signs off by registering with an expiry of 0. The word boundary keeps a value
    // such as 05 from matching.
    const isLeaving = /;expires=0\b/.test(contact);
    const registration = { sipUser, contact: addressOf(contact), socket };
    if (isLeaving) this.forget(registration);
    else this.remember(registration);
    // Replaces the requested expiry with the granted one: a contact ending in `;expires=600` is
    // returned with `;expires=300`, and a sign-off is returned with `;expires=0`.
    const grantedContact =
      contact.replace(/;expires=\d+/, '') + `;expires=${isLeaving ? 0 : expiresSecs}`;
    socket.send(
      createResponse(request, 200, {
        localTag: newToken(),
        headers: [['Contact', grantedContact]],
      }),
    );
  }

  private remember(registration: Registration): void {
    const softphoneId = softphoneIdOf(registration.contact);
    const previousSocket = this.registrations.get(softphoneId)?.socket;
    this.registrations.set(softphoneId, registration);
    // A renewal over the same socket already has its close handler, so another is added only for a
    // new socket.
    if (registration.socket !== previousSocket) {
      void registration.socket.closed.then(() => this.forget(registration));
    }
    this.pendingRegistrations.get(softphoneId)?.resolve(registration);
    this.pendingRegistrations.delete(softphoneId);
  }

  forget({ contact, socket }: Registration): void {
    const softphoneId = softphoneIdOf(contact);
    // After a reconnect, the old socket can close later than the new one registers. Comparing the
    // sockets keeps that late close from removing the new registration.
    const isCurrent = this.registrations.get(softphoneId)?.socket === socket;
    if (isCurrent) this.registrations.delete(softphoneId);
  }

  private challenge(request: SipRequest, socket: SipSocket): void {
    const nonce = newToken();
    this.nonces.add(nonce);
    const question = `Digest realm="${realm}", nonce="${nonce}", algorithm=MD5, qop="auth"`;
    const headers: [string, string][] = [['WWW-Authenticate', question]];
    socket.send(createResponse(request, 401, { localTag: newToken(), headers }));
  }

  private isAuthorized(request: SipRequest, { sipUser, sipPassword }: Line): boolean {
    const answer = headerValue(request, 'Authorization') ?? '';
    // Reads one field of the header, with or without quotes around its value. A missing field
    // becomes an empty string.
    const field = (name: string) => new RegExp(`\\b${name}="?([^",]+)`).exec(answer)?.[1] ?? '';
    if (field('username') !== sipUser) return false;
    // `delete` returns true only if the nonce was still stored, so each nonce works for one
    // attempt, even if the password then proves wrong.
    const isNonceValid = this.nonces.delete(field('nonce'));
    if (!isNonceValid) return false;
    const secret = md5(`${sipUser}:${realm}:${sipPassword}`);
    const subject = md5(`${request.method}:${field('uri')}`);
    // The order of the parts is fixed by digest authentication with `qop=auth`. The softphone
    // hashes the same sequence, so any change here makes each login fail.
    const parts = [secret, field('nonce'), field('nc'), field('cnonce'), field('qop'), subject];
    return md5(parts.join(':')) === field('response');
  }
}
