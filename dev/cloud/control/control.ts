import { type TokenKind, type Tokens } from '../backend/tokens.ts';
import { type LoggedRequest, type Traffic, type TrafficRule } from '../http/traffic.ts';
import { createScenario, type ScenarioName } from '../scenario/scenarios.ts';
import { replaceScenario, type Scenario } from '../scenario/scenario.ts';

/** What tests and tools may do to the cloud, in its process or, through `connectControl`, from another. */
export type CloudControl = {
  /** Starts over with fresh data; rules and the log are gone too. */
  seed: (name: ScenarioName) => void;
  /** Answers the id under which the rule can be removed. */
  addRule: (rule: TrafficRule) => number;
  /** All rules when no ids are given. Requests that they delay go on at once. */
  removeRules: (ids?: number[]) => void;
  /** In order of arrival; `*` in the path stands for any run of characters. */
  requests: (path?: string) => LoggedRequest[];
  forgetRequests: () => void;
  /** Refuses every token of these kinds that was issued so far. */
  refuseTokens: (kinds: TokenKind[]) => void;
  setAccessTokenLifetime: (seconds: number) => void;
};

export function createControl(scenario: Scenario, tokens: Tokens, traffic: Traffic): CloudControl {
  return {
    seed: (name) => {
      traffic.removeRules();
      traffic.forget();
      replaceScenario(scenario, createScenario(name));
    },
    addRule: (rule) => traffic.addRule(rule),
    removeRules: (ids) => traffic.removeRules(ids),
    requests: (path) => traffic.requests(path),
    forgetRequests: () => traffic.forget(),
    refuseTokens: (kinds) => kinds.forEach((kind) => tokens.refuse(kind)),
    setAccessTokenLifetime: (seconds) => {
      tokens.accessLifetimeInSec = seconds;
    },
  };
}
