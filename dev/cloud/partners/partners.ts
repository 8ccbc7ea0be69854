import { join } from 'node:path';
import { readFileAnswer } from '../http/files.ts';
import { type CloudAnswer, json } from '../http/router.ts';
import { type Service } from '../service.ts';

const scripts = join(import.meta.dirname, 'scripts');

const serveFile = ({ router }: Service, path: string, file: string): void =>
  router.on('GET', path, async () => {
    const answer = await readFileAnswer(scripts, file);
    return answer ?? json({ message: `There is no ${file}` }, 404);
  });

const emptyScript: CloudAnswer = {
  status: 200,
  headers: { 'content-type': 'text/javascript' },
  body: '',
};

/** Serves small replacements for the scripts that the page loads from partner services. */
export function addPartnerRoutes(service: Service): void {
  const { router } = service;
  serveFile(service, '/libs/mixpanel*', 'mixpanel.js');
  router.on('POST', '/track', () => json({ status: 1 }));

  serveFile(service, '/conversations-embed.js', 'support-chat.js');
  serveFile(service, '/conversations-visitor', 'chat-frame.html');
  // The page loads these scripts together with the support chat. The chat works without them.
  for (const path of ['/analytics/*', '/fb.js', '/v2/:portal/banner.js']) {
    router.on('GET', path, () => emptyScript);
  }

  serveFile(service, '/inm/loader/*', 'walkthrough.js');

  // The realtime client loads this file to check whether the computer is online.
  router.on('GET', '/is-the-internet-up.txt', () => ({
    status: 200,
    headers: { 'content-type': 'text/plain', 'access-control-allow-origin': '*' },
    body: 'yes',
  }));
}
