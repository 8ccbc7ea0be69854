/*
 * Draws a small settings form for one member, chosen by the query of the request. A null result
 * tells the caller to show something else.
 */
import { type Scenario } from '../scenario/scenario.ts';
import { getFullName, type User } from '../scenario/users.ts';
import { markup } from './markup.ts';

const drawForm = (user: User): string =>
  markup`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <title>Settings of ${getFullName(user)}</title>
    <link rel="stylesheet" href="/Panel/Content/section.css" />
    <script defer src="/Panel/Content/member-settings.js"></script>
  </head>
  <body>
    <h1>Settings of ${getFullName(user)}</h1>
    <form>
      <p><label>Job title <input name="title" /></label></p>
      <p><label><input name="records" type="checkbox" /> Record all calls</label></p>
      <button>Save</button>
    </form>
  </body>
</html>`.text;

/** Returns the page with a member's advanced settings, which the application shows in a dialog. */
export function drawMemberSettings({ users }: Scenario, query: URLSearchParams): string | null {
  if (!query.has('modalView')) return null;
  // Users are keyed by guid, but the query carries the id, so this searches the values. The id is
  // compared as text: UserId=12 finds the id 12, and a missing UserId finds nobody.
  const user = [...users.values()].find(({ id }) => String(id) === query.get('UserId'));
  return user ? drawForm(user) : null;
}
