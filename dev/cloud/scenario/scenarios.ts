import { type CompanySize, createCompany } from './company/company.ts';
import { type Scenario } from './scenario.ts';

const sizes = {
  /** A contact centre with 40 people and months of history. */
  company: {
    users: 40,
    clients: 2000,
    unsavedNumbers: 500,
    campaigns: 10,
    numbers: 7,
    topicsPerClient: 7,
    campaignCalls: 1500,
    liveCalls: 12,
    teams: 0,
  },
  /** The largest company that the application must support. */
  large: {
    users: 10_000,
    clients: 10_000,
    unsavedNumbers: 40_000,
    campaigns: 1000,
    numbers: 1000,
    topicsPerClient: 1,
    campaignCalls: 1500,
    liveCalls: 300,
    teams: 92,
  },
} satisfies Record<string, CompanySize>;

export type ScenarioName = keyof typeof sizes;

export const createScenario = (name: ScenarioName): Scenario => createCompany(sizes[name]);
