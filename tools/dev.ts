import { existsSync, watch } from 'node:fs';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { findLauncher } from './application.ts';
import { buildHost, pageFolder } from './build.ts';
import { binary, root, start } from './processes.ts';
import { openApplication, startLocalCloud, untilEnd } from './session.ts';

/** Calls back once a burst of changes below the folders is over. */
function onChange(folders: string[], react: () => Promise<void>): void {
  let timer: NodeJS.Timeout | undefined;
  for (const folder of folders) {
    watch(join(root, folder), { recursive: true }, () => {
      clearTimeout(timer);
      timer = setTimeout(() => react().catch((error: unknown) => console.error(error)), 200);
    });
  }
}

/** Every open page listens here, in whatever it runs, and loads itself again when told. */
async function openReloadDoor(): Promise<{ script: string; reload: () => void }> {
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
  await writeFile(
    index,
    html.replaceAll('%BUILD_ID%', String(Date.now())).replace('</head>', `${script}</head>`),
  );
}

const launcher = await findLauncher();
await rm(join(root, 'dist', 'stamp.json'), { force: true }); // what we build here is of no use to others
await rm(index, { force: true });
const builder = start(binary('ng'), ['build', '--configuration', 'development', '--watch'], {
  stdio: ['ignore', 'inherit', 'inherit'],
});
while (!existsSync(index)) await sleep(200);
const door = await openReloadDoor();
await completeIndex(door.script);
await buildHost(launcher.platform);

const cloud = await startLocalCloud();
let application = openApplication(launcher, cloud);
onChange(['dist/app/renderer/ContactCenter'], async () => {
  await completeIndex(door.script);
  door.reload();
});
onChange(['src', 'bridge', 'renderer/loading', 'dev/chromium'], async () => {
  await buildHost(launcher.platform);
  const previous = application;
  application = undefined;
  await previous?.end();
  application = openApplication(launcher, cloud);
});

await untilEnd(undefined);
builder.kill();
await application?.end();
await cloud.stop();
process.exit();
