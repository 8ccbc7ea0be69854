import { sendOrFind, waitForAnswer } from './lost-answer.model';

type Named = { id: string; name: string };

/** How long the user waits while the page checks whether a record was created. */
const CHECK_TIMEOUT_MS = 10_000;

/**
 * Creates named records. If the response is lost, checks whether the record was created anyway.
 * Otherwise, the user would try again, and the record would exist twice.
 */
export class SingleCreation<Entity extends Named> {
  private readonly getStoredRecords: () => readonly Entity[];
  private readonly loadRecords: () => Promise<readonly Entity[]>;
  /**
   * The ids of all records before a creation whose response was lost. Null if no response was lost.
   */
  private idsBeforeLostCreation: ReadonlySet<string> | null = null;

  /**
   * `getStoredRecords` returns the records in the page's store, `loadRecords` those in the backend.
   */
  constructor(
    getStoredRecords: () => readonly Entity[],
    loadRecords: () => Promise<readonly Entity[]>,
  ) {
    this.getStoredRecords = getStoredRecords;
    this.loadRecords = loadRecords;
  }

  /** Returns the response to `send`. If it is lost, returns `toAnswer` for the created record. */
  async create<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (created: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    const createdEarlier =
      this.idsBeforeLostCreation && (await this.findNewRecord(name, this.idsBeforeLostCreation));
    const answer = await (createdEarlier
      ? toAnswer(createdEarlier)
      : this.sendCreation(name, send, toAnswer));
    this.idsBeforeLostCreation = null;
    return answer;
  }

  private async sendCreation<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (created: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    const existingIds =
      this.idsBeforeLostCreation ?? new Set(this.getStoredRecords().map(({ id }) => id));
    const findCreated = async () => {
      this.idsBeforeLostCreation = existingIds;
      // If this check fails too, the next call of `create` repeats it.
      const created = await this.findNewRecord(name, existingIds).catch(() => undefined);
      return created && toAnswer(created);
    };
    return sendOrFind(() => waitForAnswer(send()), findCreated);
  }

  private async findNewRecord(
    name: string,
    existingIds: ReadonlySet<string>,
  ): Promise<Entity | undefined> {
    const records = await waitForAnswer(this.loadRecords(), CHECK_TIMEOUT_MS);
    return records.find(
      ({ id, name: recordName }) => !existingIds.has(id) && recordName.trim() === name.trim(),
    );
  }
}
