/*
 * Tests the loaded report profiles and the users' settings for each report with real browser
 * storage. Settings are written through ReportsViewService and read back through ReportsViewQuery,
 * so each check covers the path between them. Every test calls setUpReports before it injects
 * anything.
 */
import { TestBed } from '@angular/core/testing';
import { convertToParamMap } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { DispositionsStore } from '../dispositions/dispositions.store';
import { ReportsViewQuery } from './preferences/reports-view.query';
import { ReportsViewService } from './preferences/reports-view.service';
import { ReportProfilesQuery } from './profiles/report-profiles.query';
import { setUpReports, storageKey } from './testing/set-up-reports';

const guid = '0f8fad5b-d9cb-469f-a165-70867728950e';

// Both storages outlive a test, so settings saved by one would otherwise become the initial
// settings of the next.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

it('shows all reports before the dispositions are loaded, and adds their columns later', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { dispositions } = setUpReports();
  // The failure has to be in place before the query is injected, as the profiles may start loading
  // from then on.
  dispositions.getAll.mockRejectedValue(new Error('unavailable'));
  const profiles = TestBed.inject(ReportProfilesQuery);
  const initialProfiles = await firstValueFrom(profiles.selectLoadedEntities());
  expect(initialProfiles.map(({ id }) => id)).toEqual([
    'callLog',
    'messageLog',
    'campaigns',
    'dispositions',
    'call-volume',
    'team-productivity',
  ]);

  TestBed.inject(DispositionsStore).set([{ id: guid, name: 'Sale', type: 'Agent' }]);
  const updatedProfiles = profiles.getAll();
  expect(updatedProfiles[3]?.reportStructure.columns.at(-1)).toMatchObject({ name: 'Sale' });
  // toBe compares identity: index 4, call-volume, must stay the same object while index 3,
  // dispositions, gets its new column.
  expect(updatedProfiles[4]).toBe(initialProfiles[4]);
});

describe('the settings for a report', () => {
  const open = async () => {
    const query = TestBed.inject(ReportsViewQuery);
    const read = (id = 'callLog') => firstValueFrom(query.selectPreferences(id));
    return { service: TestBed.inject(ReportsViewService), read, initial: await read() };
  };

  it('keep two quick changes, also after a restart', async () => {
    setUpReports();
    const { service, read, initial } = await open();
    expect(initial).toMatchObject({ filters: {}, period: { timezoneId: 'America/Chicago' } });
    service.update('callLog', {
      ...initial,
      search: { type: 'note', target: 'refund', input: 'refund' },
    });
    // Passes only the sorting, so the search from the update just before must survive the merge.
    service.update('callLog', { sorting: { callStart: { id: 'call-start', order: 'asc' } } });
    service.update('campaigns', { isCompact: true });
    expect(await read()).toMatchObject({
      search: { target: 'refund' },
      sorting: { callStart: { order: 'asc' } },
    });

    // Imitates a restart: the services are created anew, and only the browser storage carries
    // over.
    TestBed.resetTestingModule();
    setUpReports();
    const restarted = await open();
    expect(restarted.initial).toMatchObject({
      search: { type: 'note', target: '', input: 'refund' },
      sorting: { callStart: { order: 'asc' } },
    });
    expect(await restarted.read('campaigns')).toMatchObject({ isCompact: true });
  });

  it('are not stored permanently in manage mode', async () => {
    setUpReports({ managerInfo: { managerRole: 'SuperAdmin' } });
    const { service } = await open();
    service.update('callLog', { isCompact: true });
    // In manage mode the same key is written to sessionStorage instead, which ends with the tab.
    expect(localStorage.getItem(storageKey)).toBeNull();
    expect(sessionStorage.getItem(storageKey)).not.toBeNull();
  });

  it('use the employee from the address until the user changes the filters', async () => {
    const { address$, navigate } = setUpReports();
    const { service, read, initial } = await open();
    address$.next(convertToParamMap({ employee: guid }));
    expect((await read()).filters).toEqual({ employee: { guids: [guid] } });
    // A change to another setting must leave the employee from the address in force.
    service.update('callLog', { isCompact: true });
    expect((await read()).filters).toEqual({ employee: { guids: [guid] } });

    // Once the filters change, they replace the employee from the address instead of being merged
    // with it, and one navigation follows.
    service.update('callLog', { ...initial, filters: { media: true } });
    expect((await read()).filters).toEqual({ media: true });
    expect(navigate).toHaveBeenCalledOnce();

    // 'everybody' isn't a guid, so the media filter stays, but the address still causes a second
    // navigation.
    address$.next(convertToParamMap({ employee: 'everybody' }));
    expect((await read()).filters).toEqual({ media: true });
    expect(navigate).toHaveBeenCalledTimes(2);
  });
});
