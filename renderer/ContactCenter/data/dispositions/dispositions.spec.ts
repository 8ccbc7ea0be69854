/*
 * Checks that a load which began before a creation doesn't drop the new disposition when its
 * outdated answer arrives afterwards. The fake API holds the list back until the test releases it.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import type { Disposition } from './disposition.model';
import { DispositionsApiService } from './dispositions-api.service';
import { DispositionsQuery } from './dispositions.query';
import { DispositionsService } from './dispositions.service';
import { DispositionsStore } from './dispositions.store';

const sold: Disposition = { id: 'sold', name: 'Sold', type: 'Agent' };

it('a new disposition stays when an older list of dispositions arrives later', async () => {
  const saved = [sold];
  const late = Promise.withResolvers<void>();
  const getAll = async () => {
    // Copies the list before waiting, so the first answer contains only 'Sold', although `create`
    // extends `saved` in the meantime.
    const dispositions = [...saved];
    await late.promise;
    return dispositions;
  };
  const create = async (name: string) => {
    saved.push({ id: 'visit', name, type: 'Agent' });
    return 'visit';
  };
  TestBed.configureTestingModule({ providers: [fake(DispositionsApiService, { getAll, create })] });
  const loading = TestBed.inject(DispositionsStore).load();
  await TestBed.inject(DispositionsService).create('Wants a visit');
  // Must follow the creation. Otherwise the old list could arrive first and nothing would compete.
  late.resolve();
  await loading;
  expect(
    TestBed.inject(DispositionsQuery)
      .getAll()
      .map(({ name }) => name),
  ).toEqual(['Sold', 'Wants a visit']);
});
