/*
 * Checks that semicolons inside quotes stay in the file name, and that a missing header or one
 * with only `filename*` gives the fallback.
 */
import { fileNameFromHeaders } from './response-utils.model';

it.each([
  ['attachment; filename="report.csv"', 'report.csv'],
  ['attachment; filename="May; June.csv"', 'May; June.csv'],
  ["attachment; filename*=UTF-8''x.csv", 'fallback.csv'],
  [undefined, 'fallback.csv'],
])('reads the file name of %s', (disposition, name) => {
  const headers = new Headers(disposition ? { 'content-disposition': disposition } : {});
  expect(fileNameFromHeaders(headers, 'fallback.csv')).toBe(name);
});
