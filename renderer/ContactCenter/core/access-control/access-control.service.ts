import { inject, Service, signal } from '@angular/core';
import { getRandomInt } from '../utils/number-utils.model';
import { ACCESS_CONTROL_CONFIG } from './access-control.config';
import {
  hasRight,
  InvalidScopeError,
  isSameScope,
  parseScope,
  type ScopeMap,
} from './scope-map.model';

const createRandomHandle = (): number => getRandomInt(0, 1_000_001);

@Service()
export class AccessControlService {
  private readonly config = inject(ACCESS_CONTROL_CONFIG);
  private readonly updateHandlers = new Map<number, () => void>();
  /** A signal, so that templates and computed values update when the rights change. */
  private readonly scopeMap = signal(this.parseConfiguredScope());

  isAllowed(action: string, scope: string): boolean {
    return hasRight(this.scopeMap(), action, scope);
  }

  isNumberAllowed(number: string, action: string): boolean {
    return this.isAllowed(action, `telecom:bn${number}`);
  }

  updateScope(scope: string): void {
    if (this.config.scope && isSameScope(this.config.scope, scope)) return;
    this.config.scope = scope;
    this.scopeMap.set(this.parseConfiguredScope());
    const currentHandlers = [...this.updateHandlers.values()];
    for (const handler of currentHandlers) handler();
  }

  /**
   * Calls the handler after each change to the user's rights. Returns a handle for
   * `unregisterUpdateHandler`.
   */
  registerUpdateHandler(handler: () => void): number {
    let handle = createRandomHandle();
    while (this.updateHandlers.has(handle)) handle = createRandomHandle();
    this.updateHandlers.set(handle, handler);
    return handle;
  }

  unregisterUpdateHandler(handle: number): void {
    this.updateHandlers.delete(handle);
  }

  private parseConfiguredScope(): ScopeMap {
    try {
      return parseScope(this.config.scope);
    } catch (error) {
      // If one right is invalid, the others may be wrong too, so the user gets no rights.
      if (!(error instanceof InvalidScopeError)) throw error;
      this.config.parsingErrorHandler?.(error);
      return new Map();
    }
  }
}
