import { sendOrFind, waitForAnswer } from './lost-answer.model';

type Named = { id: string; name: string };

/** How long the user waits for a look at what a lost answer was about. */
const READ_WAIT_MS = 10_000;

/**
 * Creates records that have a name. When the answer is lost, it looks for the new record before it
 * fails, and before it sends anything again.
 */
export class SingleCreation<Entity extends Named> {
  private readonly getKnown: () => readonly Entity[];
  private readonly read: () => Promise<readonly Entity[]>;
  /** The ids that there were before a creation that may have been done, or may still be. */
  private before: ReadonlySet<string> | null = null;

  /** `getKnown` returns the records that the page has, and `read` those of the service. */
  constructor(getKnown: () => readonly Entity[], read: () => Promise<readonly Entity[]>) {
    this.getKnown = getKnown;
    this.read = read;
  }

  /** Returns the answer, or what `toAnswer` makes of a record whose answer was lost. */
  async create<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (created: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    const earlier = this.before && (await this.find(name, this.before));
    const answer = await (earlier ? toAnswer(earlier) : this.send(name, send, toAnswer));
    this.before = null;
    return answer;
  }

  private async send<Answer>(
    name: string,
    send: () => Promise<Answer>,
    toAnswer: (created: Entity) => Answer | Promise<Answer>,
  ): Promise<Answer> {
    const before = this.before ?? new Set(this.getKnown().map(({ id }) => id));
    const findCreated = async () => {
      this.before = before;
      const created = await this.find(name, before).catch(() => undefined); // the next try looks again
      return created && toAnswer(created);
    };
    return sendOrFind(() => waitForAnswer(send()), findCreated);
  }

  private async find(name: string, before: ReadonlySet<string>): Promise<Entity | undefined> {
    const records = await waitForAnswer(this.read(), READ_WAIT_MS);
    return records.find((record) => !before.has(record.id) && record.name.trim() === name.trim());
  }
}
