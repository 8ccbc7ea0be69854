import { createCompany } from './company.ts';
import { type Scenario } from './scenario.ts';

const scenarios = {
  /** A company with a contact centre of 40 people. */
  company: createCompany,
} satisfies Record<string, () => Scenario>;

export type ScenarioName = keyof typeof scenarios;

export const createScenario = (name: ScenarioName): Scenario => scenarios[name]();
