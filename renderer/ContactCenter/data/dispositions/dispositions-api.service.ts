/*
 * Reads, creates and replaces dispositions through the campaigns API. System and agent
 * dispositions come from separate endpoints with different id fields, so both are brought to one
 * shape with a string id before they are joined. Only agent dispositions can be written. The
 * abstract class serves as the injection token, and the HTTP class has to be provided for it
 * explicitly, as the data providers do.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { memoizePromise } from '@core/utils/async-utils.model';
import {
  type Disposition,
  isAgentDisposition,
  parseSystemDispositionId,
} from './disposition.model';

export abstract class DispositionsApiService {
  /** Returns the system dispositions first. */
  abstract getAll(): Promise<Disposition[]>;
  /** Returns the id of the new agent disposition. */
  abstract create(name: string): Promise<string>;
  /**
   * Rejects without sending a request if the disposition isn't an agent one.
   */
  abstract replace(disposition: Disposition): Promise<void>;
}

type SystemDispositionRecord = Omit<Disposition, 'id'> & { id: number | string };
type AgentDispositionRecord = Omit<Disposition, 'id'> & { guid: string };

@Service({ autoProvided: false })
export class HttpDispositionsApiService extends RestApiService implements DispositionsApiService {
  protected readonly serviceLogName = 'DispositionsApiService';

  async getAll(): Promise<Disposition[]> {
    // Both calls start together, but the results keep the order of this array, so system
    // dispositions come first even if they arrive last. If either call fails, the whole method
    // rejects.
    const lists = await Promise.all([this.getSystemDispositions(), this.getAgentDispositions()]);
    return lists.flat();
  }

  async create(name: string): Promise<string> {
    const { createdId } = await this.send<{ createdId: string }>(
      'create',
      'POST',
      ['getCampaignsApiUrl', 'dispositions', 'agent'],
      { body: { name } },
    );
    return createdId;
  }

  async replace(disposition: Disposition): Promise<void> {
    if (!isAgentDisposition(disposition)) {
      throw new Error('[DispositionsApiService]: only agent dispositions can be replaced');
    }
    const { id } = disposition;
    // The guid is set after the spread so that it matches the id in the URL, even if the object
    // had no guid or a different one.
    const body = { ...disposition, guid: id };
    await this.send('replace', 'PUT', ['getCampaignsApiUrl', 'dispositions', 'agent', id], {
      body,
    });
  }

  /**
   * Cached without a time limit, because system dispositions don't change while the page is open.
   */
  @memoizePromise()
  private async getSystemDispositions(): Promise<Disposition[]> {
    const records = await this.send<SystemDispositionRecord[]>('getSystemDispositions', 'GET', [
      'getCampaignsApiUrl',
      'dispositions',
      'system',
    ]);
    // The parsed id replaces the raw one, so 12 and "12" both become "12". A single unknown id
    // throws and fails the whole list.
    return records.map((record) => ({ ...record, id: parseSystemDispositionId(record.id) }));
  }

  private async getAgentDispositions(): Promise<Disposition[]> {
    const records = await this.send<AgentDispositionRecord[]>('getAgentDispositions', 'GET', [
      'getCampaignsApiUrl',
      'dispositions',
      'agent',
    ]);
    // The guid is copied to the id and also stays in the record.
    return records.map((record) => ({ ...record, id: record.guid }));
  }
}
