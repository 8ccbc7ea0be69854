/*
 * Holds the reserved extensions and fills them through `runLoad`, both for the first load and for
 * later reloads.
 */
import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import {
  EditorContextApiService,
  type OccupiedExtensionsAnswer,
} from './editor-context-api.service';

export type EditorContextState = { extensions: OccupiedExtensionsAnswer | null };

@Service()
export class EditorContextStore extends BaseStore<EditorContextState> {
  private readonly editorContextApiService = inject(EditorContextApiService);

  constructor() {
    // Starts as loading although no request has been sent, so that null isn't taken for a finished
    // answer.
    super({ extensions: null, loading: true }, { name: 'user-editor-context' });
  }

  init(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => this.editorContextApiService.loadOccupiedExtensions(),
      ({ reserved }) => this.update({ extensions: { reserved } }),
      options,
    );
  }
}
