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

/** Reads a sound file, and repeats or shortens the sound to fit the duration. */
async function readSound({ file, durationInSec }: Sound): Promise<Buffer> {
  const source = await readFile(join(import.meta.dirname, 'sounds', file)).catch(() =>
    refuseMissingFile(),
  );
  const sourceHeader = source.subarray(0, WAVE_HEADER_LENGTH);
  const sourceSamples = source.subarray(WAVE_HEADER_LENGTH);
  const samplesLength = Math.round(durationInSec * BYTES_PER_SECOND);
  const samples = Buffer.alloc(samplesLength, sourceSamples);
  return Buffer.concat([createWaveHeader(sourceHeader, samplesLength), samples]);
}

/** Copies a sound file's header, and updates the length of the file and of the samples. */
function createWaveHeader(sourceHeader: Buffer, samplesLength: number): Buffer {
  const header = Buffer.from(sourceHeader);
  const fileLength = WAVE_HEADER_LENGTH + samplesLength;
  header.writeUInt32LE(fileLength - 8, 4); // The first 8 bytes of the file don't count.
  header.writeUInt32LE(samplesLength, WAVE_HEADER_LENGTH - 4);
  return header;
}

export const readAttachment = async ({ content }: Attachment): Promise<Buffer> =>
  typeof content === 'string' ? readFile(join(import.meta.dirname, content)) : content;

/** Returns the whole file or the requested range. Without ranges, audio players couldn't seek. */
function answerRange({ headers }: CloudRequest, body: Buffer, name: string): CloudAnswer {
  const commonHeaders = {
    'content-type': contentTypeOf(name),
    'accept-ranges': 'bytes',
    // Makes links download the file instead of opening it. Audio and image elements ignore this
    // header.
    'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
  };
  const requestedRange = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '');
  if (!requestedRange) return { status: 200, headers: commonHeaders, body };
  const [, start = '', requestedEnd = ''] = requestedRange;
  const lastByte = body.length - 1;
  const end = requestedEnd === '' ? lastByte : Math.min(Number(requestedEnd), lastByte);
  const range = `bytes ${start}-${end}/${body.length}`;
  const part = body.subarray(Number(start), end + 1);
  return { status: 206, headers: { ...commonHeaders, 'content-range': range }, body: part };
}

/**
 * Serves avatars, sounds and attachments. Requires no token, because image and audio elements can't
 * send headers.
 */
export function addMediaRoutes({ router, scenario }: Service): void {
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
      return answerRange(request, await readSound(sound), `${part} ${request.params['guid']}.wav`);
    });
  serveSound(recordingPath, 'recording');
  serveSound(voicemailPath, 'voicemail');

  router.on('GET', `${attachmentPath}/:guid/:name`, async (request) => {
    const entry = scenario.journal.get(request.params['guid'] ?? '');
    const attachments = entry?.kind === 'message' ? entry.attachments : [];
    const attachment = attachments.find(({ name }) => name === request.params['name']);
    if (!attachment || attachment.isExpired) return refuseMissingFile();
    return answerRange(request, await readAttachment(attachment), attachment.name);
  });
}
