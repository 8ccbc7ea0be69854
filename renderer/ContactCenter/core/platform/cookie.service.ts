import { DOCUMENT, inject, Service } from '@angular/core';

/** Reads and deletes cookies that the web console has set for the page. */
@Service()
export class CookieService {
  private readonly document = inject(DOCUMENT);

  /** Returns the value as it is stored, or null if there is no such cookie. */
  get(name: string): string | null {
    const start = `${name}=`;
    const cookie = this.document.cookie.split('; ').find((cookie) => cookie.startsWith(start));
    return cookie?.slice(start.length) ?? null;
  }

  delete(name: string, path: string): void {
    this.document.cookie = `${name}=; path=${path}; max-age=0`;
  }
}
