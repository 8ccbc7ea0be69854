/*
 * Creates and replaces dispositions through the API and copies each successful change into the
 * store. The API call comes first, so a refused change is never written to the store. Both
 * operations run through one wrapper that turns an exception into `undefined`, a log entry and an
 * event on `failures$`, so callers check the result instead of catching errors.
 */
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { SingleCreation } from '@core/http/single-creation';
import { Subject } from 'rxjs';
import type { Disposition } from './disposition.model';
import { DispositionsApiService } from './dispositions-api.service';
import { DispositionsStore } from './dispositions.store';

@Service()
export class DispositionsService {
  private readonly dispositionsApiService = inject(DispositionsApiService);
  private readonly dispositionsStore = inject(DispositionsStore);

  /**
   * The first callback reads the list that the store already has. The second fetches the list
   * again before reading it.
   */
  private readonly creation = new SingleCreation(
    () => this.dispositionsStore.getAll(),
    async () => {
      await this.dispositionsStore.load();
      return this.dispositionsStore.getAll();
    },
  );
  private readonly _failures$ = new Subject<unknown>();
  /** Emits an error whenever a change fails. */
  readonly failures$ = this._failures$.asObservable();

  /** Returns the id of the new disposition, or undefined after a failure. */
  create(name: string): Promise<string | undefined> {
    return this.runChange('Create', async () => {
      const sendCreation = () => this.dispositionsApiService.create(name);
      const getIdAfterLostResponse = (createdDisposition: Disposition) => createdDisposition.id;
      const id = await this.creation.create(name, sendCreation, getIdAfterLostResponse);
      // The API gets the name as it was typed, but the store keeps it trimmed: ' Sold ' becomes
      // 'Sold'.
      this.dispositionsStore.add({ id, name: name.trim(), type: 'Agent' });
      return id;
    });
  }

  /** Returns whether the disposition was saved. */
  async replace(disposition: Disposition): Promise<boolean> {
    const savedDisposition = await this.runChange('Replace', async () => {
      await this.dispositionsApiService.replace(disposition);
      const trimmedDisposition = { ...disposition, name: disposition.name.trim() };
      this.dispositionsStore.update(disposition.id, trimmedDisposition);
      return trimmedDisposition;
    });
    // A successful change returns an object, so `undefined` can only mean that `runChange` caught
    // an error.
    return savedDisposition !== undefined;
  }

  private async runChange<Result>(
    changeName: string,
    change: () => Promise<Result>,
  ): Promise<Result | undefined> {
    try {
      return await change();
    } catch (error) {
      console.error(`[DispositionsService.${changeName}]:`, toLoggedError(error));
      // A `Subject` doesn't replay, so only current subscribers learn of this failure.
      this._failures$.next(error);
      return undefined;
    }
  }
}
