import { existsSync, watch } from 'node:fs';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { findLauncher } from './application.ts';
import { buildHost, pageFolder } from './build.ts';
import { binary, root, start } from './processes.ts';
import { openApplication, startLocalCloud, waitForEnd } from './session.ts';

/**
 * Calls `react` when files in the folders have changed. Several changes in quick succession only
 * cause a single call. Each call starts after the previous one has ended.
 */
function watchFolders(folders: string[], react: () => Promise<void>): void {
  let timer: NodeJS.Timeout | undefined;
  let lastReaction = Promise.resolve();
  const reactAfterLastReaction = () => {
    lastReaction = lastReaction.then(react).catch((error: unknown) => console.error(error));
  };
  for (const folder of folders) {
    watch(join(root, folder), { recursive: true }, () => {
      clearTimeout(timer);
      timer = setTimeout(reactAfterLastReaction, 200);
    });
  }
}

/** Starts a server that can reload all open pages. Each page must run `script` to connect. */
async function startReloadServer(): Promise<{ script: string; reload: () => void }> {
  const pages = new Set<ServerResponse>();
  const server = createServer((request, response) => {
    response.writeHead(200, {
      'content-type': 'text/event-stream',
      'access-control-allow-origin': '*',
    });
    response.flushHeaders();
    pages.add(response);
    request.on('close', () => pages.delete(response));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  return {
    script: `<script>new EventSource('http://localhost:${port}').onmessage = () => location.reload();</script>`,
    reload: () => pages.forEach((page) => page.write('data: reload\n\n')),
  };
}

const index = join(pageFolder, 'index.html');
async function completeIndex(script: string): Promise<void> {
  const html = await readFile(index, 'utf8');
  if (html.includes(script)) return;
  const completeHtml = html
    .replaceAll('%BUILD_ID%', String(Date.now()))
    .replace('</head>', `${script}</head>`);
  await writeFile(index, completeHtml);
}

const launcher = await findLauncher();
const cloud = await startLocalCloud();
// Deletes the stamp of the last build, so that tests and other commands build their own page. The
// page that is built below contains the reload script.
await rm(join(root, 'dist', 'stamp.json'), { force: true });
await rm(index, { force: true });
const builder = start(binary('ng'), ['build', '--configuration', 'development', '--watch'], {
  stdio: ['ignore', 'inherit', 'inherit'],
});
process.once('exit', () => builder.kill());
while (!existsSync(index)) await sleep(200);
const reloadServer = await startReloadServer();
await completeIndex(reloadServer.script);
await buildHost(launcher.platform);

let application = openApplication(launcher, cloud);
watchFolders(['dist/app/renderer/ContactCenter'], async () => {
  await completeIndex(reloadServer.script);
  reloadServer.reload();
});
watchFolders(['src', 'bridge', 'renderer/loading', 'dev/chromium'], async () => {
  await buildHost(launcher.platform);
  const previousApplication = application;
  application = undefined;
  await previousApplication?.end();
  application = openApplication(launcher, cloud);
});

await waitForEnd(undefined);
await application?.end();
await cloud.stop();
process.exit();
