import { sendOrFindAfterLostAnswer, waitForAnswer } from './lost-answer.model';

type Named = { id: string; name: string };

/** The timeout for loading the entities after a lost response. */
const CHECK_TIMEOUT_MS = 10_000;

/**
 * Creates named entities, such as roles, without duplicates. If the response is lost, loads the
 * entities to check whether the new one exists.
 */
export class SingleCreation<Entity extends Named> {
  private readonly getStoredRecords: () => readonly Entity[];
  private readonly loadRecords: () => Promise<readonly Entity[]>;
  /**
   * The ids of the entities that existed before a `create` call whose response was lost. Null if no
   * response was lost.
   */
  private idsBeforeLostResponse: ReadonlySet<string> | null = null;

  /**
   * `getStoredRecords` returns the entities in the page's store. `loadRecords` loads them from the
   * backend.
   */
  constructor(
    getStoredRecords: () => readonly Entity[],
    loadRecords: () => Promise<readonly Entity[]>,
  ) {
    this.getStoredRecords = getStoredRecords;
    this.loadRecords = loadRecords;
  }

  /**
   * Calls `send` to create the entity, and returns the response. If the response is lost but the
   * entity exists, returns the result of `toAnswer` instead.
   */
  async create<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (createdRecord: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    let alreadyCreatedRecord: Entity | undefined;
    if (this.idsBeforeLostResponse) {
      alreadyCreatedRecord = await this.findNewRecord(name, this.idsBeforeLostResponse);
    }
    const answer = alreadyCreatedRecord
      ? await toAnswer(alreadyCreatedRecord)
      : await this.sendCreation(name, send, toAnswer);
    this.idsBeforeLostResponse = null;
    return answer;
  }

  private async sendCreation<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (createdRecord: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    const idsBeforeCreation =
      this.idsBeforeLostResponse ?? new Set(this.getStoredRecords().map(({ id }) => id));
    const findCreatedRecord = async () => {
      this.idsBeforeLostResponse = idsBeforeCreation;
      // If this check fails, the next call to `create` repeats the check.
      const createdRecord = await this.findNewRecord(name, idsBeforeCreation).catch(
        () => undefined,
      );
      return createdRecord && toAnswer(createdRecord);
    };
    return sendOrFindAfterLostAnswer(() => waitForAnswer(send()), findCreatedRecord);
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
