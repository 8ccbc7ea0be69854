import { Pipe, type PipeTransform } from '@angular/core';
import { NotANumberError } from '@core/utils/api-errors.model';

/** Returns [0, 1, 2] for 3, so that `@for` can repeat a part of a template. */
@Pipe({ name: 'toArray' })
export class ToArrayPipe implements PipeTransform {
  transform(count: number | string | null | undefined, offset?: number | null): number[] {
    const length = typeof count === 'string' ? Number.parseInt(count, 10) : (count ?? 0);
    if (Number.isNaN(length)) throw new NotANumberError();
    return Array.from({ length: Math.max(0, Math.ceil(length)) }, (_, i) => i + (offset ?? 0));
  }
}
