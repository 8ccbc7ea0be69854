import { DOCUMENT, inject, Service } from '@angular/core';

/** Reads and writes the page's cookies. The web console can set cookies for this page too. */
@Service()
export class CookieService {
  private readonly document = inject(DOCUMENT);

  /** Returns the value without decoding it, or null if there is no such cookie. */
  get(name: string): string | null {
    const start = `${name}=`;
    const cookie = this.document.cookie.split('; ').find((cookie) => cookie.startsWith(start));
    return cookie?.slice(start.length) ?? null;
  }

  set(name: string, value: string, { path, maxAgeSec }: { path: string; maxAgeSec: number }): void {
    this.document.cookie = `${name}=${value}; path=${path}; max-age=${maxAgeSec}`;
  }

  delete(name: string, path: string): void {
    this.document.cookie = `${name}=; path=${path}; max-age=0`;
  }
}
