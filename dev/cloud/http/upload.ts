import { type CloudRequest, Refusal } from './router.ts';

const HEAD_LENGTH = 64 * 1024;

/** Returns the start of an uploaded file, without copying the whole file. */
export async function readUploadHead(request: CloudRequest): Promise<string> {
  const { headers, body } = request;
  if (body.length <= HEAD_LENGTH) return (await readUpload(request)).text();
  const boundary = /boundary="?([^";]+)/.exec(headers['content-type'] ?? '')?.[1] ?? '';
  const endOfForm = Buffer.from(`\r\n--${boundary}--\r\n`);
  const shortenedForm = Buffer.concat([body.subarray(0, HEAD_LENGTH), endOfForm]);
  return (await readUpload({ ...request, body: shortenedForm })).text();
}

/** Returns the file from a form that has only one part, named "file". */
export async function readUpload({ headers, body }: CloudRequest): Promise<File> {
  const contentType = headers['content-type'] ?? '';
  if (!contentType.startsWith('multipart/form-data')) {
    throw new Refusal(400, { message: 'A form with a file is expected' });
  }
  const response = new Response(new Uint8Array(body), { headers: { 'content-type': contentType } });
  const form = await response.formData();
  const file = form.get('file');
  if (!(file instanceof File) || [...form.keys()].length !== 1) {
    throw new Refusal(400, { message: 'The form should hold one part, "file"' });
  }
  return file;
}
