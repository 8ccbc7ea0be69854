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

/**
 * Issues tokens that are signed instead of stored. They survive a restart if the key stays the
 * same.
 */
export class Tokens {
  private readonly key: string;
  private readonly revokedUntil: Partial<Record<TokenKind, number>> = {};
  private lastIssued = 0;
  accessLifetimeInSec = tokenLifetimesInSec.access;

  constructor(key: string) {
    this.key = key;
  }

  issue(kind: TokenKind, user: string): string {
    const issued = this.createUniqueTime();
    const lifetimeInSec = kind === 'access' ? this.accessLifetimeInSec : tokenLifetimesInSec[kind];
    const claims: Claims = { kind, user, issued, expires: issued + lifetimeInSec * 1000 };
    const text = Buffer.from(JSON.stringify(claims)).toString('base64url');
    return `${text}.${this.sign(text)}`;
  }

  /** Returns the user's guid, or null if the token is invalid or of the wrong kind. */
  read(kind: TokenKind, token: string): string | null {
    const [text = '', signature = ''] = token.split('.');
    if (!this.isSignatureValid(text, signature)) return null;
    const claims: Claims = JSON.parse(Buffer.from(text, 'base64url').toString('utf8'));
    const isRevoked = claims.issued <= (this.revokedUntil[kind] ?? 0);
    const isExpired = claims.expires <= Date.now();
    if (claims.kind !== kind || isExpired || isRevoked) return null;
    return claims.user;
  }

  /** Revokes all tokens of this kind that have been issued so far. */
  revoke(kind: TokenKind): void {
    this.lastIssued = Math.max(Date.now(), this.lastIssued);
    this.revokedUntil[kind] = this.lastIssued;
  }

  /** Returns the current time in ms, increased if necessary so that every token is different. */
  private createUniqueTime(): number {
    this.lastIssued = Math.max(Date.now(), this.lastIssued + 1);
    return this.lastIssued;
  }

  private isSignatureValid(text: string, signature: string): boolean {
    const given = Buffer.from(signature);
    const expected = Buffer.from(this.sign(text));
    return given.length === expected.length && timingSafeEqual(given, expected);
  }

  private sign(text: string): string {
    return createHmac('sha256', this.key).update(text).digest('base64url');
  }
}
