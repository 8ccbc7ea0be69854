import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { fake } from '../testing/fake';
import { ConfigApiService } from './config-api.service';
import type { ConfigDocument } from './config-document.model';
import { ConfigStateQuery } from './config-state.query';
import { ConfigStateService } from './config-state.service';
import { TenantQuery } from './tenant.query';

const document = {
  authInfo: { tenantId: 't-1', tenantIdx: 318 },
  profile: { id: 7, userGuid: 'ann', timezone_id: 'Europe/London' },
  accessControl: { userScopes: 'contactcenter:agent.view' },
  endpoints: { getUsersUrl: 'https://backend.test/users' },
  webPhoneSettings: { webPhoneRingtone: 'old.mp3', isEmergencyAddressRequired: true },
} as ConfigDocument;

let getConfig: ReturnType<typeof vi.fn<ConfigApiService['getConfig']>>;
let query: ConfigStateQuery;
let service: ConfigStateService;

beforeEach(() => {
  getConfig = vi.fn<ConfigApiService['getConfig']>().mockResolvedValue(document);
  TestBed.configureTestingModule({ providers: [fake(ConfigApiService, { getConfig })] });
  query = TestBed.inject(ConfigStateQuery);
  service = TestBed.inject(ConfigStateService);
});

it('loads once, on the first subscription and after the token was read from the address', async () => {
  const tenantIdx = firstValueFrom(TestBed.inject(TenantQuery).selectIdx());
  expect(query.getValue().loading).toBe(false);
  const answers = Promise.all([query.getAccessControl(), firstValueFrom(query.$userGuid)]);
  await Promise.resolve();
  expect(getConfig).not.toHaveBeenCalled();
  TestBed.inject(AuthService).setLoaded();
  expect(await answers).toEqual([document.accessControl, 'ann']);
  expect(await tenantIdx).toBe(318);
  expect(getConfig).toHaveBeenCalledTimes(1);
  expect(TestBed.inject(AccessControlService).isAllowed('view', 'contactcenter:agent')).toBe(true);
});

it('reports a failed first load to all subscribers, and loads again for the next one', async () => {
  TestBed.inject(AuthService).setLoaded();
  getConfig.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({});
  const both = [firstValueFrom(query.getEndpoints()), firstValueFrom(query.$profile)];
  expect(await Promise.allSettled(both)).toMatchObject([
    { reason: new Error('offline') },
    { reason: new Error('offline') },
  ]);
  await expect(firstValueFrom(query.getEndpoints())).rejects.toThrow('incomplete');
  expect(await firstValueFrom(query.getEndpoints())).toBe(document.endpoints);
  expect(getConfig).toHaveBeenCalledTimes(3);
});

it('keeps the loaded document when a reload fails', async () => {
  TestBed.inject(AuthService).setLoaded();
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const timezones = vi.fn();
  const subscription = query.selectUserTimezone().subscribe({ next: timezones, error: timezones });
  await vi.waitFor(() => expect(timezones).toHaveBeenCalled());
  getConfig.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({});
  await service.reload();
  await service.refresh();
  expect(logged).toHaveBeenCalledTimes(2);
  expect(query.getValue()).toMatchObject({ ...document, loading: false, error: null });

  const profile = { ...document.profile, timezone_id: 'Asia/Kolkata' };
  getConfig.mockResolvedValueOnce({ ...document, profile });
  await service.refresh();
  expect(timezones.mock.calls.flat()).toEqual(['Europe/London', 'Asia/Kolkata']);
  subscription.unsubscribe();
  logged.mockRestore();
});

it('applies new rights even if a refresh is in flight at the same time', async () => {
  TestBed.inject(AuthService).setLoaded();
  await query.getAccessControl();
  const accessControl = { userScopes: 'reports.view' };
  getConfig.mockResolvedValue({ ...document, accessControl });
  await Promise.all([service.reload(), service.refresh()]);
  expect(TestBed.inject(AccessControlService).isAllowed('view', 'reports')).toBe(true);
});

it('applies new rights from a reload in the background, without holding back other requests', async () => {
  TestBed.inject(AuthService).setLoaded();
  await query.getAccessControl();
  const response = Promise.withResolvers<ConfigDocument>();
  getConfig.mockReturnValue(response.promise);
  const reload = service.reloadInBackground();
  expect(await firstValueFrom(query.getEndpoints())).toBe(document.endpoints);
  response.resolve({ ...document, accessControl: { userScopes: 'reports.view' } });
  await reload;
  expect(TestBed.inject(AccessControlService).isAllowed('view', 'reports')).toBe(true);
});

it('changes the ring file without emitting the other fields again', async () => {
  TestBed.inject(AuthService).setLoaded();
  const [files, emergency] = [vi.fn(), vi.fn()];
  query.$webphoneRingFile.subscribe(files);
  query.isEmergencyAddressRequired$.subscribe(emergency);
  await firstValueFrom(query.$config);
  service.updateRingFile('new.mp3');
  expect(files.mock.calls.flat()).toEqual(['old.mp3', 'new.mp3']);
  expect(emergency.mock.calls.flat()).toEqual([true]);
});
