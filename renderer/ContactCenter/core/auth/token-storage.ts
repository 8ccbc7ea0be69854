import { inject, Service } from '@angular/core';
import { WINDOW } from '../platform/window';
import { AUTH_CONFIG } from './auth-config';

export type TokenKind = 'access' | 'refresh' | 'web';
export type TokenRecord = { value: string; expDate: Date };

export type TokenStore = {
  get(kind: TokenKind): string | null;
  set(kind: TokenKind, record: TokenRecord): void;
  delete(kind: TokenKind): void;
  check(kind: TokenKind): boolean;
  deleteAll(): void;
  /** Returns what every login changes, also one in another window. */
  readLogin(): string | null;
};

/** Keeps the tokens in the local storage. Expired tokens are ignored, but not deleted. */
@Service()
export class TokenStorage implements TokenStore {
  private readonly localStorage = inject(WINDOW).localStorage;
  private readonly config = inject(AUTH_CONFIG);

  get(kind: TokenKind): string | null {
    const text = this.localStorage.getItem(this.keyOf(kind));
    if (!text) return null;
    try {
      const { value, expDate } = JSON.parse(text);
      return new Date(expDate) > new Date() ? value : null;
    } catch {
      // The parser's message could contain the token, so it is not logged.
      console.warn(`[TokenStorage.get]: The ${kind} token is not readable`);
      return null;
    }
  }

  set(kind: TokenKind, record: TokenRecord): void {
    this.localStorage.setItem(this.keyOf(kind), JSON.stringify(record));
  }

  delete(kind: TokenKind): void {
    this.localStorage.removeItem(this.keyOf(kind));
  }

  check(kind: TokenKind): boolean {
    return this.get(kind) !== null;
  }

  deleteAll(): void {
    this.delete('access');
    this.delete('refresh');
    this.delete('web');
  }

  /** The stored text is compared as it is, because this happens before each request. */
  readLogin(): string | null {
    return this.localStorage.getItem(this.keyOf('web'));
  }

  private keyOf(kind: TokenKind): string {
    const { AccessTokenName, RefreshTokenName, WebTokenName, TenantIdx } = this.config;
    if (kind === 'access') return AccessTokenName;
    if (kind === 'refresh') return RefreshTokenName;
    return WebTokenName || `veranta_web_token-${TenantIdx}`;
  }
}

/** Keeps the tokens in memory, for a manager who also has a session of their own. */
@Service()
export class MemoryTokenStorage implements TokenStore {
  private readonly tokens = new Map<TokenKind, string>();

  get(kind: TokenKind): string | null {
    return this.tokens.get(kind) ?? null;
  }

  set(kind: TokenKind, { value }: TokenRecord): void {
    this.tokens.set(kind, value);
  }

  delete(kind: TokenKind): void {
    this.tokens.delete(kind);
  }

  check(kind: TokenKind): boolean {
    return this.tokens.has(kind);
  }

  deleteAll(): void {
    this.tokens.clear();
  }

  /** No other window can reach these tokens. */
  readLogin(): null {
    return null;
  }
}
