import { join } from 'node:path';
import { readFileAnswer } from '../http/files.ts';
import { type CloudAnswer, json } from '../http/router.ts';
import { type Service } from '../service.ts';

const scripts = join(import.meta.dirname, 'scripts');

const offerFile = ({ router }: Service, path: string, file: string): void =>
  router.on('GET', path, async () => {
    const answer = await readFileAnswer(scripts, file);
    return answer ?? json({ message: `There is no ${file}` }, 404);
  });

const emptyScript: CloudAnswer = {
  status: 200,
  headers: { 'content-type': 'text/javascript' },
  body: '',
};

/** Small stand-ins for the outside services whose scripts the client loads. */
export function offerPartners(service: Service): void {
  const { router } = service;
  offerFile(service, '/libs/mixpanel*', 'mixpanel.js');
  router.on('POST', '/track', () => json({ status: 1 }));

  offerFile(service, '/conversations-embed.js', 'support-chat.js');
  offerFile(service, '/conversations-visitor', 'chat-frame.html');
  // Analytics, advertisement and cookie banner, which the chat's loader brings along.
  for (const path of ['/analytics/*', '/fb.js', '/v2/:portal/banner.js']) {
    router.on('GET', path, () => emptyScript);
  }

  offerFile(service, '/inm/loader/*', 'walkthrough.js');

  // The realtime client asks here whether there is a network at all.
  router.on('GET', '/is-the-internet-up.txt', () => ({
    status: 200,
    headers: { 'content-type': 'text/plain', 'access-control-allow-origin': '*' },
    body: 'yes',
  }));
}
