/*
 * Serves the console's section pages to signed-in users. Each entry of the sections table becomes
 * a GET route, which draws a heading, a table if the section has columns, and buttons that post
 * test messages to the application. The rows are computed from the scenario during each request,
 * so a reload shows changed data. Adding a page takes only a new entry in the table.
 */
import { html, redirect } from '../http/router.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { getFullName } from '../scenario/users.ts';
import { type Service } from '../service.ts';
import { drawMemberSettings } from './member-settings.ts';
import { join, markup } from './markup.ts';
import { findSignedInUser } from './session.ts';

/**
 * Each row must have its cells in the order of the columns, because nothing else links the two.
 */
type Section = { title: string; columns: string[]; rows: (scenario: Scenario) => string[][] };

const numbers: Section = {
  title: 'Business numbers',
  columns: ['Number', 'Name', 'Messaging'],
  // Deleted numbers stay in the scenario with a deletedAt date, so they must be filtered out here.
  rows: (scenario) =>
    [...scenario.numbers.values()]
      .filter(({ deletedAt }) => !deletedAt)
      .map(({ number, label, isMessaging }) => [number, label, isMessaging ? 'On' : 'Off']),
};
const workgroups: Section = {
  title: 'Workgroups',
  columns: ['Name', 'Members'],
  // A guid without a user becomes an empty array, which flatMap drops. With guids A, B and C where
  // B is unknown, the cell lists only the names of A and C.
  rows: ({ workgroups: groups, users }) =>
    groups.map(({ name, memberGuids }) => [
      name,
      memberGuids
        .flatMap((guid) => users.get(guid) ?? [])
        .map(getFullName)
        .join(', '),
    ]),
};
/**
 * Having no columns is what makes drawSection show a sentence instead of a table.
 */
const empty = (title: string): Section => ({ title, columns: [], rows: () => [] });

/** The keys are paths below /Panel. */
const sections: Record<string, Section> = {
  Flows: empty('Call flows'),
  'Channels/Numbers': numbers,
  'Settings/Api': empty('API and webhooks'),
  'Veranta/team': workgroups,
  'Veranta/marketplace': empty('Integrations'),
  Profile: empty('Profile and settings'),
  Account: empty('Account'),
};

/** The messages that the console's pages can post to the application. */
const messages: { label: string; event: string; data?: unknown }[] = [
  { label: 'Call a number', event: 'webphone-call', data: { targetPhone: '+15125551000' } },
  { label: 'Open the dial pad', event: 'expand-webphone', data: { number: '+15125551000' } },
  {
    label: 'Show a notice',
    event: 'notification',
    data: { message: 'Changes saved', notificationKind: 'success' },
  },
  {
    label: 'Go to the agent page',
    event: 'internal-navigation',
    data: { commands: ['/agent'], query: {} },
  },
  { label: 'Profile was saved', event: 'profile-saved' },
  { label: 'Open support chat', event: 'support-chat' },
  {
    label: 'Remove the emergency notice',
    event: 'header-notification',
    data: { notification: 'emergency' },
  },
  { label: 'Form has changes', event: 'form-dirty', data: { dirty: true } },
  { label: 'Press Escape', event: 'keydown-escape' },
  { label: 'Numbers changed', event: 'refresh-phones' },
  { label: 'Log out', event: 'logout' },
];

const toRow = (cells: string[]) =>
  markup`<tr>${join(cells.map((cell) => markup`<td>${cell}</td>`))}</tr>`;

/**
 * The table is built even for a section without columns, but is then left out of the page.
 */
function drawSection({ title, columns, rows }: Section, scenario: Scenario): string {
  const table = markup`<table>
    <thead><tr>${join(columns.map((column) => markup`<th>${column}</th>`))}</tr></thead>
    <tbody>${join(rows(scenario).map(toRow))}</tbody>
  </table>`;
  // The markup tag escapes the quotes of the JSON for the attribute, and the browser restores them
  // when the script reads it. Messages without data get an empty object: "logout" is posted as
  // {"event":"logout","data":{}}.
  const buttons = messages.map(
    ({ label, event, data }) =>
      markup`<button data-message="${JSON.stringify({ event, data: data ?? {} })}">${label}</button>`,
  );
  return markup`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <title>${title} · Brevane</title>
    <link rel="stylesheet" href="/Panel/Content/section.css" />
    <script defer src="/Panel/Content/section.js"></script>
  </head>
  <body>
    <h1>${title}</h1>
    ${columns.length > 0 ? table : markup`<p>The local console has nothing to set here.</p>`}
    <h2>Messages to the application</h2>
    <p>${join(buttons)}</p>
  </body>
</html>`.text;
}

/** Serves the console's pages, which the application shows in a frame or opens in a browser. */
export function addSectionRoutes(service: Service): void {
  const { router, scenario } = service;
  for (const [path, section] of Object.entries(sections)) {
    // The user is looked up again for each request, so an ended session leads to the login page. A
    // query that asks for a member's settings takes precedence over the section; if
    // drawMemberSettings returns null, the section is drawn.
    router.on('GET', `/Panel/${path}*`, (request) =>
      findSignedInUser(service, request)
        ? html(drawMemberSettings(scenario, request.query) ?? drawSection(section, scenario))
        : redirect('/Panel/Login'),
    );
  }
}
