export type EntityId = string | number;

const CHUNK_SIZE = 256;

/** All entities at one moment: a writer copies what it changes of rows that were handed out. */
export type EntityRows<Entity> = readonly (readonly (Entity | undefined)[])[];

/** Entities by id, in the order in which they came. A write costs the same however many there are. */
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

  /** The entities of these ids, in the order of the collection. */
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

  /** The entity keeps its place in the order. */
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
    // Removed entities leave gaps; they are closed before they outnumber what is left.
    if (this.nextSlot > 2 * this.size + CHUNK_SIZE) this.replaceAll(this.listEntries());
  }

  /** Of several entries with one id the last stays, in the place of the first. */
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

  /** Alone among the writes it goes through the whole collection. */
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
