import { createHmac, timingSafeEqual } from 'node:crypto';

export type TokenKind = 'session' | 'pending' | 'web' | 'access' | 'refresh' | 'realtime';

export const tokenLifetimesInSec: Record<TokenKind, number> = {
  session: 30 * 24 * 3600,
  pending: 600,
  web: 3600,
  access: 1800,
  realtime: 3600,
  refresh: 30 * 24 * 3600,
};

type Claims = { kind: TokenKind; user: string; issued: number; expires: number };

/** Signs tokens instead of storing them, so that logins survive a restart of the cloud with the same key. */
export class Tokens {
  private readonly key: string;
  private readonly refusedUntil: Partial<Record<TokenKind, number>> = {};
  private lastIssued = 0;
  accessLifetimeInSec = tokenLifetimesInSec.access;

  constructor(key: string) {
    this.key = key;
  }

  issue(kind: TokenKind, user: string): string {
    // Tokens that are issued in the same millisecond must differ too.
    const issued = Math.max(Date.now(), this.lastIssued + 1);
    this.lastIssued = issued;
    const lifetime = kind === 'access' ? this.accessLifetimeInSec : tokenLifetimesInSec[kind];
    const claims: Claims = { kind, user, issued, expires: issued + lifetime * 1000 };
    const text = Buffer.from(JSON.stringify(claims)).toString('base64url');
    return `${text}.${this.sign(text)}`;
  }

  /** Returns the user's guid, or null if the token is invalid or of another kind. */
  read(kind: TokenKind, token: string): string | null {
    const [text = '', signature = ''] = token.split('.');
    const [given, expected] = [Buffer.from(signature), Buffer.from(this.sign(text))];
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
    const claims: Claims = JSON.parse(Buffer.from(text, 'base64url').toString('utf8'));
    const isRefused = claims.issued <= (this.refusedUntil[kind] ?? 0);
    return claims.kind === kind && claims.expires > Date.now() && !isRefused ? claims.user : null;
  }

  /** Revokes all tokens of this kind that were issued so far. */
  refuse(kind: TokenKind): void {
    this.lastIssued = Math.max(Date.now(), this.lastIssued);
    this.refusedUntil[kind] = this.lastIssued;
  }

  private sign(text: string): string {
    return createHmac('sha256', this.key).update(text).digest('base64url');
  }
}
