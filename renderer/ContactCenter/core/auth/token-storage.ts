import { inject, Service } from '@angular/core';
import { StorageService } from '../platform/storage.service';
import { AUTH_CONFIG } from './auth-config';

export type TokenKind = 'access' | 'refresh' | 'web';
export type TokenRecord = { value: string; expDate: Date };

export type TokenStore = {
  get(kind: TokenKind): string | null;
  set(kind: TokenKind, record: TokenRecord): void;
  delete(kind: TokenKind): void;
  has(kind: TokenKind): boolean;
  deleteAll(): void;
  /** Returns a string that is different for each login, including logins in other windows. */
  readLogin(): string | null;
};

/** Stores the tokens in local storage. Expired tokens are ignored, but not deleted. */
@Service()
export class TokenStorage implements TokenStore {
  private readonly localStorage = inject(StorageService).getStorage('local');
  private readonly config = inject(AUTH_CONFIG);

  get(kind: TokenKind): string | null {
    const text = this.localStorage.getItem(this.keyOf(kind));
    if (!text) return null;
    try {
      const { value, expDate } = JSON.parse(text);
      return new Date(expDate) > new Date() ? value : null;
    } catch {
      // Doesn't log the parser's message, because it could contain the token.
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

  has(kind: TokenKind): boolean {
    return this.get(kind) !== null;
  }

  deleteAll(): void {
    this.delete('access');
    this.delete('refresh');
    this.delete('web');
  }

  /** Returns the web token's stored text, which is different for each login and fast to read. */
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

/**
 * Used if `IsManageMode` is set. Keeps the tokens of the managed user in memory, because local
 * storage contains the tokens from the manager's login.
 */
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

  has(kind: TokenKind): boolean {
    return this.tokens.has(kind);
  }

  deleteAll(): void {
    this.tokens.clear();
  }

  /** Logins in other windows don't affect the tokens in memory, so the result never changes. */
  readLogin(): null {
    return null;
  }
}
