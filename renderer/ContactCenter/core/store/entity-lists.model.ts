/*
 * Offers one set of rows as an array, as ids and as a record by id. Each form is built on first
 * read and then kept, and the last two are derived from the array.
 */
import type { EntityId, EntityRows } from './entity-collection.model';

/** A snapshot of a store's entities. Later writes don't change it. */
export class EntityLists<Entity, Id extends EntityId> {
  readonly rows: EntityRows<Entity>;
  private readonly idOf: (entity: Entity) => Id;
  private _all?: readonly Entity[];
  private _ids?: readonly Id[];
  private _entities?: Readonly<Record<Id, Entity>>;

  constructor(rows: EntityRows<Entity>, idOf: (entity: Entity) => Id) {
    this.rows = rows;
    this.idOf = idOf;
  }

  get all(): readonly Entity[] {
    // `flat` removes one level of nesting and the filter drops empty slots, so `[[a, undefined],
    // [b]]` becomes `[a, b]`.
    return (this._all ??= this.rows.flat().filter((entity) => entity !== undefined));
  }

  get ids(): readonly Id[] {
    return (this._ids ??= this.all.map((entity) => this.idOf(entity)));
  }

  get entities(): Readonly<Record<Id, Entity>> {
    const entries = () => this.all.map((entity) => [this.idOf(entity), entity]);
    return (this._entities ??= Object.fromEntries(entries()));
  }
}
