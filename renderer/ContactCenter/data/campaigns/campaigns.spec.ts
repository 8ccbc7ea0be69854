import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { firstValueFrom, type Observable, of } from 'rxjs';
import type { Disposition } from '../dispositions/disposition.model';
import { DispositionsApiService } from '../dispositions/dispositions-api.service';
import { CampaignNotesService } from './campaign-notes.service';
import type { ArchivedCampaign, Campaign } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsQuery } from './campaigns.query';
import { CampaignsService } from './campaigns.service';

const createCampaign = (id: string, fields: Partial<Campaign> = {}) =>
  ({ id, name: id, state: 'Ready', agents: [], dialerSettings: {}, ...fields }) as Campaign;
const agentDisposition: Disposition = { id: 'sold', name: 'Sold', type: 'Agent' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp(
  api: Partial<CampaignsApiService> = {},
  getDispositions = async () => [agentDisposition],
) {
  const provide = [
    [
      CampaignsApiService,
      {
        getAll: async () => [createCampaign('a')],
        getArchived: async () => [],
        getDispositionsByMode: async () => [],
        getDefaultAssignments: async () => ({}),
        ...api,
      },
    ],
    [DispositionsApiService, { getAll: getDispositions }],
    [ConfigStateQuery, { selectInstanceSettings: () => of({ campaignNotesEnabled: true }) }],
  ] as const;
  TestBed.configureTestingModule({
    providers: provide.map(([token, useValue]) => ({ provide: token, useValue })),
  });
  return {
    query: TestBed.inject(CampaignsQuery),
    service: TestBed.inject(CampaignsService),
    notesService: TestBed.inject(CampaignNotesService),
  };
}

function follow<Value>(stream$: Observable<Value>): Value[] {
  const values: Value[] = [];
  stream$.subscribe((value) => values.push(value));
  return values;
}

describe('a campaign that is run', () => {
  const setState = async (id: string) => createCampaign(id, { state: 'Preparing' });

  it('is followed until it runs', async () => {
    const getOne = vi.fn(async (id: string) => createCampaign(id, { state: 'Running' }));
    getOne.mockImplementationOnce(setState).mockImplementationOnce(setState);
    const { query, service } = setUp({ setState, getOne });
    const states = follow(query.selectEntity('a', ({ state }) => state));
    await vi.advanceTimersByTimeAsync(0);
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(states).toEqual(['Ready', 'Preparing', 'Running']);
    expect(getOne.mock.calls).toEqual([
      ['a', true],
      ['a', true],
      ['a', true],
    ]);
  });

  it('is reported when it does not get ready, and watched again the next time', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const getOne = vi.fn<CampaignsApiService['getOne']>(async () => {
      throw new Error('offline');
    });
    const { query, service } = setUp({ setState, getOne, update: async () => 'Ready' });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(200_000);
    expect(query.getValue().error).toBe('campaign a is stuck in Preparing state');
    const readings = getOne.mock.calls.length;
    await service.update(createCampaign('a'));
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(3000);
    expect(getOne).toHaveBeenCalledTimes(readings + 1);
  });

  it('does not come back when it is deleted meanwhile', async () => {
    const reading = Promise.withResolvers<Campaign>();
    const { query, service } = setUp({
      setState,
      getOne: () => reading.promise,
      delete: async (id) => ({ id, mode: 'Preview' }),
    });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(3000);
    expect(await service.delete('a')).toBe(true);
    reading.resolve(createCampaign('a', { state: 'Preparing' }));
    await vi.advanceTimersByTimeAsync(10_000);
    expect(query.getAll()).toEqual([]);
    expect(await firstValueFrom(query.selectArchivedEntity('a'))).toMatchObject({ id: 'a' });
  });
});

it('recovers when the service fails at first', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getAll = vi.fn(async () => [createCampaign('a')]);
  getAll.mockRejectedValueOnce(new Error('offline'));
  const { query } = setUp({ getAll });
  const shown = follow(query.withLoading(query.selectAll()));
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getValue()).toMatchObject({ loading: true, error: new Error('offline') });
  expect(shown).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual([[createCampaign('a')]]);
  expect(query.getValue().error).toBeNull();
});

it('asks once for a campaign that it does not hold', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getOne = vi.fn<CampaignsApiService['getOne']>(async (id) => {
    if (id === 'new') return createCampaign(id);
    throw new Error('not found');
  });
  const { query } = setUp({ getOne, getArchived: async () => [{ id: 'old', mode: 'Preview' }] });
  const find = (id: string, preventReload = false) =>
    firstValueFrom(query.selectEntity(id, { preventReload }));
  // The second asks while the campaigns are loading for the first.
  expect(await Promise.all([find('a', true), find('a', true)])).toHaveLength(2);
  expect(await find('new')).toMatchObject({ id: 'new' });
  expect(await find('unknown')).toBeUndefined();
  expect(await find('old')).toBeUndefined();
  expect(await find('')).toBeUndefined();
  expect(getOne.mock.calls).toEqual([['new'], ['unknown']]);
});

it('reads all campaigns again once nothing changes them, and leaves deleted ones out', async () => {
  const update = Promise.withResolvers<'Ready'>();
  const getAll = vi.fn(async () => [createCampaign('a'), createCampaign('b')]);
  const { query, service } = setUp({
    getAll,
    update: () => update.promise,
    delete: async (id) => ({ id, mode: 'Preview' }),
  });
  await firstValueFrom(query.selectAll());
  await service.delete('b');
  void service.update(createCampaign('a', { name: 'Spring' }));
  void service.refresh();
  await vi.advanceTimersByTimeAsync(5000);
  expect(getAll).toHaveBeenCalledTimes(1);
  update.resolve('Ready');
  await vi.advanceTimersByTimeAsync(500);
  expect(getAll).toHaveBeenCalledTimes(2);
  expect(query.getAll().map(({ id }) => id)).toEqual(['a']);
});

it('shows a campaign that was paused while all were read again as paused', async () => {
  const answer = Promise.withResolvers<Campaign[]>();
  const running = ['a', 'b'].map((id) => createCampaign(id, { state: 'Running' }));
  const getAll = vi.fn(async () => running);
  const setState = async (id: string) => createCampaign(id, { state: 'Paused' });
  const { query, service } = setUp({ getAll, setState });
  await firstValueFrom(query.selectAll());
  getAll.mockReturnValueOnce(answer.promise);
  const refreshing = service.refresh();
  await vi.advanceTimersByTimeAsync(500);
  await service.setState('a', 'Pause');
  answer.resolve(running.map((campaign) => ({ ...campaign, name: 'Spring' })));
  await refreshing;
  expect(query.getAll()).toMatchObject([{ state: 'Paused' }, { name: 'Spring' }]);
});

it('brings the campaigns of a user up to date', async () => {
  const getByIds = vi.fn<CampaignsApiService['getByIds']>(async () => ({
    general: [createCampaign('b')],
    archived: [{ id: 'c', mode: 'Preview' } as ArchivedCampaign],
  }));
  const agents = ['ann'];
  const { query, service } = setUp({
    getAll: async () => [createCampaign('a', { agents }), createCampaign('c', { agents })],
    getCampaignsForUser: async () => [
      { id: 'a', name: 'Spring' },
      { id: 'b', name: 'b' },
    ],
    getByIds,
  });
  await firstValueFrom(query.selectAll());
  await service.refreshByUser('ann');
  expect(getByIds).toHaveBeenCalledWith(['b', 'c']);
  expect(query.getAll().map(({ name }) => name)).toEqual(['Spring', 'b']);
});

it('offers the dispositions of a mode, those of the system in their own order', async () => {
  const system = ['21', '13', '7'].map((id) => ({
    id,
    name: id,
    type: 'System' as const,
    configurable: id !== '7',
  }));
  const { query } = setUp({ getDispositionsByMode: async () => ['7', '13', '21'] }, async () => [
    ...system,
    agentDisposition,
  ]);
  const dispositions = await firstValueFrom(query.selectDispositionsByMode('Preview'));
  expect(dispositions.map(({ id }) => id)).toEqual(['sold', '13', '21']);
});

it('loads the dispositions again when a campaign uses a new one, but not for a lost one', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const getDispositions = vi.fn(async () => [agentDisposition]);
  const assign = (...ids: string[]) => ({
    dialerSettings: {
      dispositionAssignments: Object.fromEntries(
        ids.map((id) => [id, { resultCode: 'Final' as const }]),
      ),
    },
  });
  const { query, service } = setUp({ update: async () => 'Ready' }, getDispositions);
  await firstValueFrom(query.selectAll());
  expect(getDispositions).toHaveBeenCalledTimes(1);
  for (const ids of [['sold'], ['sold', 'lost'], ['lost']]) {
    await service.update(createCampaign('a', assign(...ids)));
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(getDispositions).toHaveBeenCalledTimes(2);
  expect(error).toHaveBeenCalledOnce();
});

it('finds the notes on a number, however it is written', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getAttributes = vi.fn<CampaignsApiService['getAttributes']>(async () => [
    { date: '2026-03-01T10:00:00Z', campaignNotes: 'older' },
    { date: '2026-03-02T10:00:00Z', campaignNotes: 'newer' },
  ]);
  const { query, notesService } = setUp({ getAttributes });
  const notes = follow(query.selectNotes(['15550100001']));
  await vi.advanceTimersByTimeAsync(0);
  notesService.saveNotes('+1 (555) 010-0001', 'on the phone', '2026-03-01T10:00:00Z');
  getAttributes.mockRejectedValueOnce(new HttpErrorResponse({ error: 'no access', status: 403 }));
  notesService.resetNotes(['+15550100001']);
  await vi.advanceTimersByTimeAsync(0);
  expect(notes).toEqual(['newer', 'on the phone', new Error('"no access"')]);
});
