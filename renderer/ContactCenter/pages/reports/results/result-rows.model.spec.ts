/*
 * Checks which rows are visible for a set of open groups, and how opening or closing a group
 * changes that set. Groups are identified by their index in `nodes`.
 */
import type { ReportNode } from '@data/reports/report.model';
import { createRowGroups, listShownRows, toggleGroup } from './result-rows.model';

const node = (name: string) => ({ name: [name] }) as ReportNode;
const nodes = [
  { total: node('Ada'), details: [node('Ada, week 1'), node('Ada, week 2')] },
  { total: node('Ben'), details: [] },
  { total: node('Cem'), details: [node('Cem, week 1')] },
];
const groups = createRowGroups({ nodes }, 'call-volume');
/**
 * `String` turns an array with one name into the name itself.
 */
const listNames = (...open: number[]) =>
  listShownRows(groups, new Set(open)).map(({ item }) => String(item.report['name']));

it('shows the details of open groups below their total', () => {
  expect(listNames()).toEqual(['Ada', 'Ben', 'Cem']);
  expect(listNames(0, 2)).toEqual([
    'Ada',
    'Ada, week 1',
    'Ada, week 2',
    'Ben',
    'Cem',
    'Cem, week 1',
  ]);
  // Ben has no details, so his group has no last child and gets no extra space below it.
  expect(groups.flat().filter(({ isLastChild }) => isLastChild)).toEqual([
    groups[0]?.[2],
    groups[2]?.[1],
  ]);
  expect(groups.map(([total]) => total?.hasChildren)).toEqual([true, false, true]);
});

it('keeps only one group open if the report requires it', () => {
  // `toggleGroup` returns a new set and leaves this one unchanged, so each call below starts with
  // only group 0 open.
  const open = new Set([0]);
  expect(toggleGroup(open, 2, { shouldOpen: true })).toEqual(new Set([0, 2]));
  expect(toggleGroup(open, 2, { shouldOpen: true, singleSelection: true })).toEqual(new Set([2]));
  expect(toggleGroup(open, 0, { shouldOpen: false, singleSelection: true })).toEqual(new Set());
});
