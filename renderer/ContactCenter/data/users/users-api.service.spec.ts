import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import type { BulkInviteResult } from './bulk-invite.model';
import { HttpUsersApiService } from './users-api.service';

function setUp() {
  const getEndpoints = () => of({ getUsersUrl: 'https://api/users' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      HttpUsersApiService,
      fake(ConfigStateQuery, { getEndpoints }),
    ],
  });
  return {
    usersApiService: TestBed.inject(HttpUsersApiService),
    http: TestBed.inject(HttpTestingController),
  };
}

it('callers share the running request for all users', async () => {
  const { usersApiService, http } = setUp();
  const firstRequest = usersApiService.getAll(true);
  expect(usersApiService.getAll()).toBe(firstRequest);
  http.expectOne('https://api/users?withDeleted=true').flush([]);
  expect(await firstRequest).toEqual([]);
  void usersApiService.getAll();
  http.expectOne('https://api/users');
});

const amounts = { 'X-IMPORTED-AMOUNT': '3', 'X-TOTAL-AMOUNT': '5' };
const rejected = '2 out of 5 users could not be added. Refer to the attached CSV file for details';

it.each<[number, Record<string, string>, Partial<BulkInviteResult>, boolean]>([
  [
    200,
    { 'X-TOTAL-AMOUNT': '1' },
    { type: 'success', message: '1 user has been successfully added' },
    true,
  ],
  [200, amounts, { type: 'success', message: '5 users have been successfully added' }, true],
  [202, amounts, { type: 'error', message: rejected }, true],
  [422, { ...amounts, 'Content-Type': 'text/csv' }, { type: 'error', message: rejected }, true],
  [409, {}, { type: 'error', message: expect.stringContaining('is in progress') }, false],
])(
  'returns the result of a bulk invitation for the status %i with %o',
  async (status, headers, result, hasFile) => {
    const { usersApiService, http } = setUp();
    const invitation = usersApiService.bulkInvite([]);
    const options = { status, statusText: 'text', headers };
    http.expectOne('https://api/users/operation/bulk/invite').flush(new Blob(['csv']), options);
    expect(await invitation).toMatchObject(result);
    expect('file' in (await invitation)).toBe(hasFile);
  },
);

it('rethrows the error when a refused bulk invitation has no report', async () => {
  const { usersApiService, http } = setUp();
  const invitation = usersApiService.bulkInvite([]);
  const options = { status: 422, statusText: 'text', headers: { 'Content-Type': 'text/csv' } };
  http.expectOne('https://api/users/operation/bulk/invite').flush(new Blob(['csv']), options);
  await expect(invitation).rejects.toThrow('no import result headers');
});
