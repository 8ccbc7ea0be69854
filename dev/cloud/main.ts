import { parseArgs } from 'node:util';
import { startCloud } from './index.ts';
import { describeLogins } from './logins.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4300' },
    'secure-port': { type: 'string', default: '4301' },
    scenario: { type: 'string', default: 'company' },
    /**
     * The number of simulated events per second. An event is a new message or call, or a change to
     * a live call.
     */
    activity: { type: 'string', default: '0.3' },
  },
});

const cloud = await startCloud({
  port: Number(values.port),
  securePort: Number(values['secure-port']),
  scenario: values.scenario === 'large' ? 'large' : 'company',
  // With a fixed key, logins survive a restart.
  tokenKey: 'local cloud started by hand',
});

cloud.control.setActivity(Number(values.activity));

const [administrator] = cloud.scenario.users.values();
const call = {
  userGuid: administrator?.guid,
  from: '+15125550123',
  businessNumber: '+15125550100',
};
console.log(`The local cloud runs. Ctrl+C ends it.

Application  ${cloud.address}/ContactCenter/
Console      ${cloud.address}/Panel
Control      ${cloud.address}/_control

Sign in with the password "brevane" as
${describeLogins(cloud.scenario)}

Ring the first one's softphone:
  curl ${cloud.address}/_control/telephony/placeCall -d '${JSON.stringify(call)}'

Switches that make a Chromium see it as the real service:
${cloud.switches.map((option) => `  '${option}'`).join('\n')}
`);

process.once('SIGINT', () => void cloud.stop());
process.once('SIGTERM', () => void cloud.stop());
