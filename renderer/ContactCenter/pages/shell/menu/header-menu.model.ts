/*
 * Builds the main menu as data from the URL, the user's rights, the platform and a check for
 * feature hints. `listHeaderEntries` is pure apart from calling `hasHint`, so the same state gives
 * the same menu. An entry without the needed right becomes `false` in the list and is filtered out
 * at the end, in submenus as well as at the top level. Entries with a submenu calculate
 * `isSelected` from the URL, while most plain links leave that to the router.
 */
import { LegacyRoutePaths, RoutePaths } from '@core/routing/route-paths.model';

export type HeaderHint = { title: string; text: string };

export type HeaderEntry = {
  /**
   * Also identifies the entry when the menu is rendered, so two entries at the top level must not
   * share a label.
   */
  label: string;
  /** Missing if the entry only opens a submenu. */
  link?: string;
  /** Marks the entry as the current one, for example because a page of its submenu is open. */
  isSelected?: boolean;
  /** Whether the page opens outside the application. */
  isExternal?: boolean;
  /**
   * Keeps the entry in the list but marks it as unavailable, unlike a missing right, which removes
   * it.
   */
  isDisabled?: boolean;
  /** The text that introduces a new feature. */
  hint?: HeaderHint;
  testId?: string;
  /** The entries of the submenu. */
  rows?: readonly HeaderEntry[];
};

/**
 * The outcome of the access checks, one flag per right. Workspace and Workgroups have no flag
 * because they are listed for everyone.
 */
export type HeaderRights = Readonly<
  Record<
    | 'supervisor'
    | 'reports'
    | 'powerDialer'
    | 'callFlow'
    | 'numbers'
    | 'members'
    | 'roles'
    | 'statuses'
    | 'api'
    | 'crm'
    | 'account',
    boolean
  >
>;

type HeaderState = {
  url: string;
  rights: HeaderRights;
  isDesktop: boolean;
  /**
   * Receives the id of a feature and tells whether to introduce it. Passing it as a function keeps
   * this model independent of the configuration and the subscription.
   */
  hasHint: (featureId: string) => boolean;
};

/**
 * Joins the segments behind a leading slash: `route('a', 'b')` gives "/a/b". The slash matters for
 * the comparison with the router's URL, which starts with one too.
 */
const route = (...path: string[]): string => `/${path.join('/')}`;
const legacy = (...path: string[]): string => route(RoutePaths.legacy, ...path);

/**
 * The pages that mark Team as current. The legacy path is the common start of the team pages
 * there, so it covers Workgroups without naming that page.
 */
const teamPages = [
  route(RoutePaths.members),
  route(RoutePaths.roles),
  route(RoutePaths.statuses),
  legacy(LegacyRoutePaths.team),
];
const workplaces = [route(RoutePaths.agentWorkplace), route(RoutePaths.supervisorWorkplace)];

/** Returns the entries of the main menu that the user may open. */
export function listHeaderEntries({ url, rights, isDesktop, hasHint }: HeaderState): HeaderEntry[] {
  // Drops the query and the fragment, so "/agent/recents?guid=7" becomes "/agent/recents".
  // Otherwise the `endsWith` checks for Integrations would fail on any URL with parameters.
  const [path = ''] = url.split(/[?#]/);
  // Compares only the start of the path, so subpages count as well: "/agent/recents" is within
  // "/agent".
  const isWithin = (pages: string[]) => pages.some((page) => path.startsWith(page));
  // Spread into the entries of legacy pages. They open outside the application only on the
  // desktop; in the browser they are ordinary links.
  const webConsole = { isExternal: isDesktop };
  // These segments build the links to the integrations and also recognize them, by the end of the
  // path. The two uses have to stay in step, or the open page would no longer mark its entry.
  const { api, crm_integrations, my, integrations } = LegacyRoutePaths;
  // Shared by both forms of the entry: a submenu for users with the supervisor's page, and a
  // direct link to the agent's page for everyone else.
  const workspace = { label: 'Workspace', isSelected: isWithin(workplaces) };

  // The order here is the order in the menu. `right && {...}` yields `false` without the right,
  // which the type of the list allows. No submenu can end up empty: Team always contains
  // Workgroups, and Integrations is listed only if at least one of its two rights is present.
  const entries: (HeaderEntry | false)[] = [
    rights.supervisor
      ? {
          ...workspace,
          rows: [
            { label: 'Agent', link: route(RoutePaths.agentWorkplace) },
            { label: 'Supervisor', link: route(RoutePaths.supervisorWorkplace) },
          ],
        }
      : { ...workspace, link: route(RoutePaths.agentWorkplace), testId: 'topmenu-workspace' },
    rights.reports && {
      label: 'Reports',
      link: route(RoutePaths.reports),
      testId: 'topmenu-reports',
    },
    rights.powerDialer && {
      label: 'Auto dialer',
      isSelected: isWithin([route(RoutePaths.powerDialer)]),
      hint: hasHint('sw-campaign-calls')
        ? {
            title: '',
            text: 'Auto Dialer is now live! Automate your outbound campaigns to increase calling outreach. Save time maximizing your business potential!',
          }
        : undefined,
      rows: [
        { label: 'Campaigns', link: route(RoutePaths.powerDialer, 'campaigns') },
        { label: 'Lists', link: route(RoutePaths.powerDialer, 'lists'), isDisabled: true },
      ],
    },
    rights.callFlow && {
      ...webConsole,
      label: 'Call flow',
      link: legacy(LegacyRoutePaths.callFlow),
      testId: 'topmenu-callflow',
    },
    rights.numbers && {
      ...webConsole,
      label: 'Numbers',
      link: legacy(LegacyRoutePaths.numbers),
      testId: 'topmenu-numbers',
    },
    {
      label: 'Team',
      isSelected: isWithin(teamPages),
      rows: omitForbidden([
        rights.members && {
          label: 'Members',
          link: route(RoutePaths.members),
          testId: 'topmenu-members',
        },
        {
          ...webConsole,
          label: 'Workgroups',
          link: legacy(LegacyRoutePaths.team, LegacyRoutePaths.groups),
        },
        rights.roles && {
          label: 'Roles',
          link: route(RoutePaths.roles),
          testId: 'topmenu-roles',
          hint: hasHint('roles')
            ? { title: '', text: 'Organize flexible access based on multiple permissions' }
            : undefined,
        },
        rights.statuses && {
          label: 'Statuses',
          link: route(RoutePaths.statuses),
          testId: 'topmenu-statuses',
          hint: hasHint('sw-statuses-editor')
            ? {
                title: 'Manage your statuses',
                text: 'Easily manage default and custom statuses, control visibility, and organize them according to your preferences. Keep track of availability and activity with a simple setup.',
              }
            : undefined,
        },
      ]),
    },
    (rights.api || rights.crm) && {
      label: 'Integrations',
      isSelected: path.endsWith(api) || path.endsWith(integrations),
      testId: 'topmenu-integrations',
      rows: omitForbidden([
        rights.api && { ...webConsole, label: 'API', link: legacy(api), testId: 'topmenu-api' },
        rights.crm && {
          ...webConsole,
          label: 'CRM',
          link: legacy(crm_integrations, my, integrations),
          testId: 'topmenu-crm',
        },
      ]),
    },
    rights.account && {
      ...webConsole,
      label: 'Account',
      link: legacy(LegacyRoutePaths.account),
      testId: 'topmenu-account',
    },
  ];
  return omitForbidden(entries);
}

/**
 * Removes the `false` placeholders and keeps the order, so [false, a, false, b] becomes [a, b].
 * Being a constant below the function that uses it, it is available only once the module has been
 * evaluated, so `listHeaderEntries` must not be called while this module is still loading.
 */
const omitForbidden = (entries: (HeaderEntry | false)[]): HeaderEntry[] =>
  entries.filter((entry) => entry !== false);
