export type EntityId = string | number;

const CHUNK_SIZE = 256;

/** All entities at one time. Rows that were handed out are copied before they are changed. */
export type EntityRows<Entity> = readonly (readonly (Entity | undefined)[])[];

/**
 * Holds entities by id, in the order in which they were added. The cost of a write doesn't depend
 * on their number.
 */
export class EntityCollection<Entity, Id extends EntityId> {
  private slots = new Map<Id, number>();
  private nextSlot = 0;
  private chunks: (Entity | undefined)[][] = [];
  private areChunksHandedOut = false;
  /** The chunks that have been copied since the rows were last handed out. */
  private readonly ownChunks = new Set<number>();

  get rows(): EntityRows<Entity> {
    this.areChunksHandedOut = true;
    this.ownChunks.clear();
    return this.chunks;
  }

  get size(): number {
    return this.slots.size;
  }

  has(id: Id): boolean {
    return this.slots.has(id);
  }

  get(id: Id): Entity | undefined {
    const slot = this.slots.get(id);
    return slot === undefined ? undefined : this.read(slot);
  }

  /** Returns the entities with these ids, in the order of the collection. */
  list(ids: Iterable<Id>): readonly Entity[] {
    const slots: number[] = [];
    for (const id of ids) {
      const slot = this.slots.get(id);
      if (slot !== undefined) slots.push(slot);
    }
    return slots
      .sort((left, right) => left - right)
      .map((slot) => this.read(slot))
      .filter((entity) => entity !== undefined);
  }

  put(id: Id, entity: Entity): void {
    let slot = this.slots.get(id);
    if (slot === undefined) {
      slot = this.nextSlot;
      this.nextSlot += 1;
      this.slots.set(id, slot);
    }
    this.write(slot, entity);
  }

  /** Changes the id of an entity, which keeps its position. */
  rename(id: Id, newId: Id): void {
    const slot = this.slots.get(id);
    if (slot === undefined) return;
    this.slots.delete(id);
    this.slots.set(newId, slot);
  }

  delete(id: Id): void {
    const slot = this.slots.get(id);
    if (slot === undefined) return;
    this.slots.delete(id);
    this.write(slot, undefined);
    // Removed entities leave gaps. They are closed before they outnumber the entities.
    if (this.nextSlot > 2 * this.size + CHUNK_SIZE) this.replaceAll(this.listEntries());
  }

  /** If an id occurs several times, the last entry is kept at the position of the first one. */
  replaceAll(entries: Iterable<readonly [Id, Entity]>): void {
    const entities = new Map(entries);
    this.slots = new Map([...entities.keys()].map((id, slot) => [id, slot]));
    this.nextSlot = entities.size;
    this.chunks = [];
    this.areChunksHandedOut = false;
    this.ownChunks.clear();
    const list = [...entities.values()];
    for (let slot = 0; slot < list.length; slot += CHUNK_SIZE) {
      this.ownChunks.add(this.chunks.length);
      this.chunks.push(list.slice(slot, slot + CHUNK_SIZE));
    }
  }

  /** Unlike the other writes, its cost depends on the size of the collection. */
  moveToFront(ids: readonly Id[]): void {
    const moved = new Set(ids);
    const entries = this.listEntries();
    this.replaceAll([
      ...entries.filter(([id]) => moved.has(id)),
      ...entries.filter(([id]) => !moved.has(id)),
    ]);
  }

  private read(slot: number): Entity | undefined {
    return this.chunks[Math.floor(slot / CHUNK_SIZE)]?.[slot % CHUNK_SIZE];
  }

  private write(slot: number, entity: Entity | undefined): void {
    const position = Math.floor(slot / CHUNK_SIZE);
    if (this.areChunksHandedOut) this.chunks = this.chunks.slice();
    this.areChunksHandedOut = false;
    let chunk = this.chunks[position] ?? [];
    if (!this.ownChunks.has(position)) chunk = chunk.slice();
    chunk[slot % CHUNK_SIZE] = entity;
    this.chunks[position] = chunk;
    this.ownChunks.add(position);
  }

  private listEntries(): (readonly [Id, Entity])[] {
    const places = [...this.slots].sort(([, left], [, right]) => left - right);
    const entries: [Id, Entity][] = [];
    for (const [id, slot] of places) {
      const entity = this.read(slot);
      if (entity !== undefined) entries.push([id, entity]);
    }
    return entries;
  }
}
