/*
 * Sends messages and fetches their attachments over HTTP. The abstract class sets the contract,
 * and the HTTP class fulfils it with request helpers inherited from `RestApiService`. Sending
 * encodes the files first, then builds the body, then posts it.
 */
import { Service } from '@angular/core';
import { authorized, RestApiService } from '@core/http/rest-api.service';
import { mapAsync } from '@core/utils/array-utils.model';
import { readAsBase64 } from '@core/utils/read-file.model';
import {
  type CommunicationMessageInterface,
  mapToServiceMessageModel,
  type MessageFile,
  type MessageSendResult,
} from './message.model';

/** Pass 'images' to download only the images of a message instead of all attachments. */
export type AttachmentsKind = 'images';

export abstract class MessagesApiService {
  abstract sendMessage(message: CommunicationMessageInterface): Promise<MessageSendResult>;
  /** Returns an archive with the attachments of a message. */
  abstract downloadAttachments(requestGuid: string, type?: AttachmentsKind): Promise<Blob>;
  /** In the result, `message` is the URL of the file. */
  abstract getAttachmentLink(requestGuid: string, fileName: string): Promise<{ message: string }>;
}

const endpoint = 'getMessagesUrl';

@Service({ autoProvided: false })
export class HttpMessagesApiService extends RestApiService implements MessagesApiService {
  protected readonly serviceLogName = 'MessagesApiService';

  async sendMessage(message: CommunicationMessageInterface): Promise<MessageSendResult> {
    // Files on an SMS are dropped without an error, so they are sent only if `type` is 'MMS'.
    const files = message.type === 'MMS' ? (message.files ?? []) : [];
    // A missing phone number makes the mapping throw, which rejects the promise before anything is
    // posted.
    const body = mapToServiceMessageModel(message, await mapAsync(files, readFile));
    return this.send('sendMessage', 'POST', [endpoint, 'send'], { body });
  }

  downloadAttachments(requestGuid: string, type?: AttachmentsKind): Promise<Blob> {
    // 'images' becomes the query `?type=images`; without a type, no filter is sent.
    const params: Record<string, string> = type ? { type } : {};
    // `as const` keeps `responseType` as the literal 'blob', which `HttpClient` needs to type the
    // result as a `Blob`.
    const options = { ...authorized, params, responseType: 'blob' } as const;
    return this.sendTo('downloadAttachments', [endpoint, requestGuid, 'attachments'], (url) =>
      this.$http.get(url, options),
    );
  }

  getAttachmentLink(requestGuid: string, fileName: string): Promise<{ message: string }> {
    return this.send('getAttachmentLink', 'GET', [endpoint, requestGuid, 'attachmentlink'], {
      params: { fileName },
    });
  }
}

/**
 * Can stand below the class because it is first read when `sendMessage` runs, after the module has
 * loaded.
 */
const readFile = async ({ file }: { file: File }): Promise<MessageFile> => ({
  data: await readAsBase64(file),
  name: file.name,
});
