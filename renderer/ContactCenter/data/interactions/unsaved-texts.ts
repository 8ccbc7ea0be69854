import { Service } from '@angular/core';

/** A client who is being entered. */
export type NewClient = { firstName: string; lastName: string; phone: string };

const nobody: NewClient = { firstName: '', lastName: '', phone: '' };

/**
 * Keeps what was typed and neither saved nor cancelled, until the window ends. Messages have drafts of
 * their own.
 */
@Service()
export class UnsavedTexts {
  /** By the id of the client or request that they are about. */
  private readonly texts = new Map<string, string>();
  newClient = nobody;

  get(id: string): string | null {
    return this.texts.get(id) ?? null;
  }

  /** `saved` is the text that the service has. */
  keep(id: string, text: string, saved: string): void {
    if (text.trim() && text !== saved) this.texts.set(id, text);
    else this.texts.delete(id);
  }

  forget(id: string): void {
    this.texts.delete(id);
  }

  hasNewClient(): boolean {
    return Object.values(this.newClient).some(Boolean);
  }

  forgetNewClient(): void {
    this.newClient = nobody;
  }
}
