import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { contentTypeOf } from '../http/files.ts';
import { type CloudAnswer, type CloudRequest, Refusal } from '../http/router.ts';
import { attachmentPath, recordingPath, voicemailPath } from '../records/communication-records.ts';
import { avatarPath } from '../records/user-records.ts';
import { type Attachment, type Sound } from '../scenario/journal.ts';
import { type Service } from '../service.ts';
import { drawPortrait } from './portraits.ts';

const BYTES_PER_SECOND = 8000;
/** The length of the header in our sound files. The samples start after the header. */
const WAVE_HEADER_LENGTH = 58;

const refuseMissingFile = (): never => {
  throw new Refusal(404, { message: 'There is no such file' });
};

/** Repeats the recording until the duration is reached. */
async function readSound({ file, durationInSec }: Sound): Promise<Buffer> {
  const source = await readFile(join(import.meta.dirname, 'sounds', file)).catch(() =>
    refuseMissingFile(),
  );
  const words = source.subarray(WAVE_HEADER_LENGTH);
  const length = Math.round(durationInSec * BYTES_PER_SECOND);
  const repeated = Array.from({ length: Math.ceil(length / words.length) }, () => words);
  const header = Buffer.from(source.subarray(0, WAVE_HEADER_LENGTH));
  header.writeUInt32LE(length + WAVE_HEADER_LENGTH - 8, 4);
  header.writeUInt32LE(length, WAVE_HEADER_LENGTH - 4);
  return Buffer.concat([header, ...repeated]).subarray(0, WAVE_HEADER_LENGTH + length);
}

export const readAttachment = async ({ content }: Attachment): Promise<Buffer> =>
  typeof content === 'string' ? readFile(join(import.meta.dirname, content)) : content;

/** Returns the whole file or the requested range. Without ranges, audio players couldn't seek. */
function answerPart({ headers }: CloudRequest, body: Buffer, name: string): CloudAnswer {
  const common = {
    'content-type': contentTypeOf(name),
    'accept-ranges': 'bytes',
    // Makes a browser save the file. Players and images ignore the header.
    'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
  };
  const [, from = '', to = ''] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? [];
  if (from === '') return { status: 200, headers: common, body };
  const end = to === '' ? body.length - 1 : Math.min(Number(to), body.length - 1);
  const range = `bytes ${from}-${end}/${body.length}`;
  const part = body.subarray(Number(from), end + 1);
  return { status: 206, headers: { ...common, 'content-range': range }, body: part };
}

/** Serves pictures and sounds without a token, because image and audio elements can't send one. */
export function offerMedia({ router, scenario }: Service): void {
  router.on('GET', `${avatarPath}/:guid`, ({ params }) => {
    const user = scenario.users.get(params['guid'] ?? '') ?? refuseMissingFile();
    const isDrawn = user.avatar === 'drawn';
    const body = isDrawn ? drawPortrait(user) : (user.avatar ?? refuseMissingFile());
    const type = isDrawn ? 'image/svg+xml' : 'image/png';
    return {
      status: 200,
      headers: { 'content-type': type, 'cache-control': 'max-age=86400' },
      body,
    };
  });

  const serveSound = (path: string, part: 'recording' | 'voicemail') =>
    router.on('GET', `${path}/:guid.wav`, async (request) => {
      const entry = scenario.journal.get(request.params['guid'] ?? '');
      const sound = (entry?.kind === 'call' && entry[part]) || refuseMissingFile();
      return answerPart(request, await readSound(sound), `${part} ${request.params['guid']}.wav`);
    });
  serveSound(recordingPath, 'recording');
  serveSound(voicemailPath, 'voicemail');

  router.on('GET', `${attachmentPath}/:guid/:name`, async (request) => {
    const entry = scenario.journal.get(request.params['guid'] ?? '');
    const attachments = entry?.kind === 'message' ? entry.attachments : [];
    const wanted =
      attachments.find(({ name }) => name === request.params['name']) ?? refuseMissingFile();
    if (wanted.isExpired) refuseMissingFile();
    return answerPart(request, await readAttachment(wanted), wanted.name);
  });
}
