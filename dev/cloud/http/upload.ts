import { type CloudRequest, Refusal } from './router.ts';

/** The file of a form whose one part is named "file". */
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
