/*
 * Accepts outgoing text messages and serves their attachments as an archive or as a link. A send
 * request has to pass the rate limit, the rights for the number and the content check, in this
 * order, before it is handed to `recordCommunication`. The attachment routes find the message
 * again by its guid, which the send request returned as `id`.
 */
import { randomUUID } from 'node:crypto';
import { json, Refusal } from '../http/router.ts';
import { listOf, optional, phone, readBody, readQuery, record, text } from '../http/shape.ts';
import { attachmentPath, toAttachments } from '../records/communication-records.ts';
import { readAttachment } from '../media/media.ts';
import { createZip } from '../media/zip.ts';
import { type Message } from '../scenario/journal.ts';
import { recordCommunication } from '../scenario/scenario.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const base = endpoints.getMessagesUrl;

const newMessage = record({
  from: phone,
  to: listOf(phone),
  message: optional(text),
  attachments: optional(listOf(record({ data: text, name: text }))),
});

/** Handles requests to send text messages and to load their attachments. */
export function addMessageRoutes(service: Service): void {
  const { scenario } = service;

  // An entry of another kind gets the same 404 as an unknown guid. After this check, the compiler
  // knows that the entry is a `Message`.
  const findMessage = (guid = ''): Message => {
    const entry = scenario.journal.get(guid);
    if (entry?.kind !== 'message')
      throw new Refusal(404, { message: `There is no message ${guid}` });
    return entry;
  };

  addRoute(service, 'POST', `${base}/send`, (request, user) => {
    const { from, to, message = '', attachments = [] } = readBody(request, newMessage);
    const limitedForMs = scenario.messagesLimitedUntil.getTime() - Date.now();
    if (limitedForMs > 0) {
      const answer = json({ message: 'Too many messages' }, 429);
      // Rounded up to whole seconds, so that a client that waits this long isn't too early: 1,200
      // ms gives 2. The header is added to those that `json` has set.
      const headers = { ...answer.headers, 'Retry-After': String(Math.ceil(limitedForMs / 1000)) };
      return { ...answer, headers };
    }
    const number = scenario.numbers.get(from);
    const mayText = user.access.all || user.access.messages.includes(from);
    // Unknown, deleted, unsuitable and forbidden numbers all get the same answer. The check must
    // come before `isMms` is read below, as it rules out an undefined `number`.
    if (!number?.isMessaging || number.deletedAt || !mayText) {
      throw new Refusal(403, { message: `Messages can't be sent from ${from}` });
    }
    if (attachments.length > 0 && !number.isMms) {
      throw new Refusal(403, { message: `Files can't be sent from ${from}` });
    }
    // The entry is stored under the first receiver. An empty `to` leaves `clientNumber` undefined,
    // which the next check refuses.
    const [clientNumber] = to;
    // Either text or a file is enough, so a picture without text passes.
    if (!clientNumber || (message === '' && attachments.length === 0)) {
      throw new Refusal(400, { message: 'A message needs a receiver and some content' });
    }
    const sent: Message = {
      kind: 'message',
      guid: randomUUID(),
      origin: 'outbound',
      at: new Date(),
      clientNumber,
      businessNumber: from,
      userGuid: user.guid,
      text: message,
      attachments: attachments.map(({ data, name }) => {
        // The size is measured after decoding, so it is that of the file and not of the longer
        // base64 text: `AAAA` has 4 characters but gives 3 bytes.
        const content = Buffer.from(data, 'base64');
        return { name, content, size: content.length };
      }),
      isRead: true,
      comment: null,
    };
    recordCommunication(scenario, sent, 'smsMms');
    return json({
      id: sent.guid,
      destinationPhoneNumbers: to,
      sendTime: sent.at.toISOString(),
      attachments: toAttachments(sent, request.origin),
    });
  });

  addRoute(service, 'GET', `${base}/:guid/attachments`, async (request) => {
    const { type } = readQuery(request, { type: optional(text) });
    // Any `type` value limits the archive to names with one of these image endings. Without it,
    // all attachments are included.
    const wanted = findMessage(request.params['guid']).attachments.filter(
      ({ name }) => type === undefined || /\.(jpe?g|png|gif|bmp)$/i.test(name),
    );
    // Reads the files at the same time but keeps their order. If one read fails, the whole request
    // fails.
    const files = await Promise.all(
      wanted.map(async (attachment) => ({
        name: attachment.name,
        content: await readAttachment(attachment),
      })),
    );
    return { status: 200, headers: { 'content-type': 'application/zip' }, body: createZip(files) };
  });

  addRoute(service, 'GET', `${base}/:guid/attachmentlink`, (request) => {
    const { fileName } = readQuery(request, { fileName: text });
    const { guid, attachments } = findMessage(request.params['guid']);
    if (!attachments.some(({ name }) => name === fileName)) {
      throw new Refusal(404, { message: `There is no file ${fileName}` });
    }
    // The name is encoded because it may hold characters with a meaning in a URL: `a b.png`
    // becomes `a%20b.png`.
    const path = `${attachmentPath}/${guid}/${encodeURIComponent(fileName)}`;
    return json({ message: request.origin + path });
  });
}
