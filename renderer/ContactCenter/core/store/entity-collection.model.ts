export type EntityId = string | number;

const CHUNK_SIZE = 256;

/** A snapshot of all entities, split into chunks. Removed entities are undefined. */
export type EntityRows<Entity> = readonly (readonly (Entity | undefined)[])[];

function splitIntoChunks<Entity>(entities: readonly Entity[]): Entity[][] {
  const chunks: Entity[][] = [];
  for (let start = 0; start < entities.length; start += CHUNK_SIZE) {
    chunks.push(entities.slice(start, start + CHUNK_SIZE));
  }
  return chunks;
}

/**
 * Stores entities in the order in which they were added. The entities are split into chunks, so
 * that a write after a snapshot copies only one chunk instead of the whole collection.
 */
export class EntityCollection<Entity, Id extends EntityId> {
  private slots = new Map<Id, number>();
  private nextSlot = 0;
  private chunks: (Entity | undefined)[][] = [];
  /** Whether a snapshot uses the array `chunks`. If so, the array must be copied before a write. */
  private isChunkListInSnapshot = false;
  /** The positions of the chunks that no snapshot uses. Only these chunks may be changed. */
  private readonly writableChunkPositions = new Set<number>();

  get size(): number {
    return this.slots.size;
  }

  /** Until the next write, returns the same snapshot again. */
  takeSnapshot(): EntityRows<Entity> {
    this.isChunkListInSnapshot = true;
    this.writableChunkPositions.clear();
    return this.chunks;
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

  /** Changes an entity's id. The entity keeps its position. */
  changeId(id: Id, newId: Id): void {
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
    const hasTooManyEmptySlots = this.nextSlot > 2 * this.size + CHUNK_SIZE;
    if (hasTooManyEmptySlots) this.replaceAll(this.listEntries());
  }

  /** If an id occurs twice, the second entity replaces the first and takes its position. */
  replaceAll(entries: Iterable<readonly [Id, Entity]>): void {
    const entitiesById = new Map(entries);
    this.slots = new Map([...entitiesById.keys()].map((id, slot) => [id, slot]));
    this.nextSlot = entitiesById.size;
    this.chunks = splitIntoChunks([...entitiesById.values()]);
    this.isChunkListInSnapshot = false;
    this.writableChunkPositions.clear();
    for (const position of this.chunks.keys()) this.writableChunkPositions.add(position);
  }

  /** Slower than the other writes, because it copies the whole collection. */
  moveToFront(ids: readonly Id[]): void {
    const idsToMove = new Set(ids);
    const entries = this.listEntries();
    this.replaceAll([
      ...entries.filter(([id]) => idsToMove.has(id)),
      ...entries.filter(([id]) => !idsToMove.has(id)),
    ]);
  }

  private read(slot: number): Entity | undefined {
    return this.chunks[Math.floor(slot / CHUNK_SIZE)]?.[slot % CHUNK_SIZE];
  }

  private write(slot: number, entity: Entity | undefined): void {
    const chunk = this.getWritableChunk(Math.floor(slot / CHUNK_SIZE));
    chunk[slot % CHUNK_SIZE] = entity;
  }

  /** Returns a chunk to write to. Copies the chunk first if a snapshot uses it. */
  private getWritableChunk(position: number): (Entity | undefined)[] {
    if (this.isChunkListInSnapshot) {
      this.chunks = this.chunks.slice();
      this.isChunkListInSnapshot = false;
    }
    const chunk = this.chunks[position] ?? [];
    if (this.writableChunkPositions.has(position)) return chunk;
    const copiedChunk = chunk.slice();
    this.chunks[position] = copiedChunk;
    this.writableChunkPositions.add(position);
    return copiedChunk;
  }

  private listEntries(): (readonly [Id, Entity])[] {
    const sortedSlots = [...this.slots].sort(([, left], [, right]) => left - right);
    const entries: [Id, Entity][] = [];
    for (const [id, slot] of sortedSlots) {
      const entity = this.read(slot);
      if (entity !== undefined) entries.push([id, entity]);
    }
    return entries;
  }
}
