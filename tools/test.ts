import { mkdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { ensureChromium } from './chromium.ts';
import { binary, CommandFailedError, giveUp, root, run } from './processes.ts';

type Count = { passed: number; failed: number };
type Step = {
  name: string;
  run: (files: string[]) => Promise<Count>;
  /** Whether the step can be limited to files whose paths contain a given text. */
  takesFiles?: boolean;
};

const reports = join(root, 'test-results');

/** A step that runs no tests of its own, such as a linter. It counts as one test. */
const createCheck = (name: string, ...commands: [string, ...string[]][]): Step => ({
  name,
  run: async () => {
    for (const [command, ...options] of commands) await run(binary(command), options);
    return { passed: 1, failed: 0 };
  },
});

/** Runs a test runner and counts the tests in its report, even if some of them have failed. */
async function runAndCount<Report>(
  file: string,
  command: () => Promise<void>,
  count: (report: Report) => Count,
): Promise<Count> {
  const outcome = await command().then(
    () => null,
    (error: unknown) => error,
  );
  const report = await readFile(join(reports, file), 'utf8').catch(() => null);
  if (report === null) throw outcome ?? new Error(`${file} was not written`);
  const result = count(JSON.parse(report));
  // A test runner can also fail outside of its tests. This counts as a failed test.
  return outcome && result.failed === 0 ? { ...result, failed: 1 } : result;
}

type VitestReport = { numPassedTests: number; numFailedTests: number };
const countVitest = (report: VitestReport): Count => ({
  passed: report.numPassedTests,
  failed: report.numFailedTests,
});
type PlaywrightReport = { stats: { expected: number; unexpected: number; flaky: number } };
const countPlaywright = ({ stats }: PlaywrightReport): Count => ({
  passed: stats.expected + stats.flaky,
  failed: stats.unexpected,
});

/** Returns a pattern relative to the page's folder, where Angular looks for tests. */
function toPagePattern(name: string): string {
  const path = name.replace(/^.*renderer\/ContactCenter\//, '');
  const [file, end] = path.split(/(\.spec(?:\.ts)?)$/);
  return end ? `**/*${file}.spec.ts` : `**/*${path}*{,/**/*}.spec.ts`;
}

const steps: Step[] = [
  createCheck('format', ['prettier', '--check', '--log-level=warn', '.']),
  createCheck('lint', ['eslint', '.']),
  createCheck(
    'types',
    ['tsc', '-p', 'tsconfig.host.json'],
    ['tsc', '-p', 'tsconfig.page.spec.json'],
    ['tsc', '-p', 'tsconfig.dev.json'],
  ),
  {
    name: 'unit',
    takesFiles: true,
    run: (files) =>
      runAndCount(
        'unit.json',
        () =>
          run(binary('vitest'), [
            'run',
            '--reporter=minimal',
            '--reporter=json',
            `--outputFile.json=${join(reports, 'unit.json')}`,
            ...files,
          ]),
        countVitest,
      ),
  },
  {
    name: 'page',
    takesFiles: true,
    run: (files) =>
      runAndCount(
        'page.json',
        () =>
          run(binary('ng'), [
            'test',
            '--reporters=minimal',
            '--reporters=json',
            `--output-file=${join(reports, 'page.json')}`,
            ...files.map((name) => `--include=${toPagePattern(name)}`),
          ]),
        countVitest,
      ),
  },
  {
    name: 'production build',
    run: async () => {
      await run(process.execPath, ['tools/production-build.ts']);
      return { passed: 1, failed: 0 };
    },
  },
  {
    name: 'e2e',
    takesFiles: true,
    run: (files) =>
      runAndCount('e2e.json', () => run(binary('playwright'), ['test', ...files]), countPlaywright),
  },
];

/**
 * Reads the arguments of `npm test`. Each one is the name of a step, or limits the step before it
 * to matching files: "unit store lint" runs the unit tests of the store, and then the linter.
 */
function parseArguments(words: string[]): { step: Step; files: string[] }[] {
  const chosen: { step: Step; files: string[] }[] = [];
  for (const word of words) {
    const step = steps.find(({ name }) => name === word);
    const last = chosen.at(-1);
    if (step) chosen.push({ step, files: [] });
    else if (last?.step.takesFiles) last.files.push(word);
    else giveUp(`"${word}" is no step. There are: ${steps.map(({ name }) => name).join(', ')}.`);
  }
  return chosen.length > 0 ? chosen : steps.map((step) => ({ step, files: [] }));
}

const chosen = parseArguments(process.argv.slice(2));
await ensureChromium();
const total: Count = { passed: 0, failed: 0 };
await rm(reports, { recursive: true, force: true });
await mkdir(reports, { recursive: true });
for (const { step, files } of chosen) {
  console.log(`\n── ${step.name}`);
  const count = await step.run(files).catch((error: unknown) => {
    console.error(error instanceof CommandFailedError ? error.message : error);
    return { passed: 0, failed: 1 };
  });
  total.passed += count.passed;
  total.failed += count.failed;
}
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed === 0 ? 0 : 1;
