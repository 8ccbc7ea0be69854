import { inject, Service } from '@angular/core';
import { EditorContextStore } from './editor-context.store';

@Service()
export class EditorContextService {
  private readonly editorContextStore = inject(EditorContextStore);

  /**
   * Reloads the reserved extensions. Call this after the backend has refused an extension that
   * seemed to be free.
   */
  async refreshOccupacy(): Promise<void> {
    await this.editorContextStore.init({ skipLoadingIndication: true });
  }
}
