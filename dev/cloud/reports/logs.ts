/*
 * Serves the call and message logs over GraphQL, and hands out CSV exports by link. A request's
 * token is resolved to a user, who becomes part of the reader that GraphQL passes to each resolver
 * as its context. The resolvers share `findItems`, which picks, sorts and converts journal
 * entries. Then `answerPage` cuts out a page, or `answerFile` stores the export in the `files`
 * map, from which the download route reads it. That map lives in memory, so links last no longer
 * than the process.
 */
import { randomUUID } from 'node:crypto';
import { type GraphQLResolveInfo, type SelectionSetNode } from 'graphql';
import { endpoints } from '../backend/endpoints.ts';
import { json, Refusal } from '../http/router.ts';
import { checkQuery, optional, readBody, record, text } from '../http/shape.ts';
import { type Reader } from '../records/communication-records.ts';
import { type Communication } from '../scenario/journal.ts';
import { mayRead, rightsOf } from '../scenario/rights.ts';
import { type Service } from '../service.ts';
import { exportCalls, exportMessages } from './log-export.ts';
import { matches } from './log-filter.ts';
import { type LogItem, toCallItem, toMessageItem } from './log-items.ts';
import { logSchema } from './log-schema.ts';

/**
 * Covers the arguments of all four queries, so those that only some of them accept are optional.
 * `buildSchema` gives the `DateTime` scalar no conversion of its own, so `from` and `to` arrive as
 * sent.
 */
type Arguments = {
  from: string;
  to: string;
  order?: { created?: 'ASC' | 'DESC' }[];
  where?: object;
  mediaOnly?: boolean;
  messagetype?: 'MMS' | 'SMS' | 'UNKNOWN';
  take?: number;
  skip?: number;
  timezone?: string;
};

/**
 * Lets a value through unchecked. GraphQL itself checks the variables against the types that the
 * query declares.
 */
const anyJson = (value: unknown): unknown => value;
const query = record({
  query: text,
  variables: optional(anyJson),
  operationName: optional(anyJson),
});

/** Lists the fields that a query asks for, such as "client.address". */
const listFields = (selection: SelectionSetNode | undefined, path = ''): string[] =>
  (selection?.selections ?? []).flatMap((node) => {
    // Only plain fields count; fragments add nothing to the list.
    if (node.kind !== 'Field') return [];
    // Uses the schema's name even if the query gives an alias. For `comment client { address }`,
    // the result is "comment" and "client.address", in the order of the query.
    const inner = path + node.name.value;
    return node.selectionSet ? listFields(node.selectionSet, `${inner}.`) : [inner];
  });

/** Handles GraphQL requests for the call and message logs, and downloads of exported logs. */
export function addLogRoutes(service: Service): void {
  const { router, scenario, tokens } = service;
  const files = new Map<string, string>();

  const isMedia = (entry: Communication): boolean =>
    entry.kind === 'call' && (entry.recording !== null || entry.voicemail !== null);

  // Limits messages only: calls pass, as do all messages when the wanted type is absent or
  // "UNKNOWN". One attachment is enough to make a message "MMS".
  const hasType = (entry: Communication, wantedType: Arguments['messagetype']): boolean => {
    if (entry.kind !== 'message' || !wantedType || wantedType === 'UNKNOWN') return true;
    const type = entry.attachments.length > 0 ? 'MMS' : 'SMS';
    return type === wantedType;
  };

  // Both ends of the period are included, and an unreadable date matches nothing. Rights are
  // checked before the conversion, while `where` comes last because it names fields of the
  // converted items.
  const findItems = (kind: Communication['kind'], wanted: Arguments, reader: Reader): LogItem[] => {
    const [from, to] = [new Date(wanted.from), new Date(wanted.to)];
    const items = scenario.journal
      .all()
      .filter((entry) => entry.kind === kind && entry.at >= from && entry.at <= to)
      .filter((entry) => entry.kind !== 'call' || entry.state === 'completed')
      .filter((entry) => !wanted.mediaOnly || isMedia(entry))
      .filter((entry) => hasType(entry, wanted.messagetype))
      .filter((entry) => mayRead(reader.rights, reader.user, entry))
      .sort((a, b) => b.at.getTime() - a.at.getTime())
      .map((entry) =>
        entry.kind === 'call'
          ? toCallItem(scenario, entry, reader)
          : toMessageItem(scenario, entry),
      )
      .filter((item) => matches(item, wanted.where));
    // Items are sorted newest first, so "ASC" just reverses them. The filters made a new array, so
    // the journal keeps its order.
    return wanted.order?.[0]?.created === 'ASC' ? items.reverse() : items;
  };

  // GraphQL calls a function on the root value with the arguments, the context and the query info,
  // which is why the reader comes second.
  const answerPage = (kind: Communication['kind']) => (wanted: Arguments, reader: Reader) => {
    const items = findItems(kind, wanted, reader);
    // Without `take`, the page runs to the end. With 25 items, `skip` 10 and `take` 10, it holds
    // items 11 to 20, and 20 < 25 means that there is a next page.
    const { skip = 0, take = items.length } = wanted;
    return {
      items: items.slice(skip, skip + take),
      totalCount: items.length,
      pageInfo: { hasNextPage: skip + take < items.length, hasPreviousPage: skip > 0 },
    };
  };

  const answerFile =
    (kind: Communication['kind'], write: typeof exportCalls) =>
    (wanted: Arguments, reader: Reader, info: GraphQLResolveInfo) => {
      // The fields selected on the report choose what is exported. The answer itself fills only
      // `downloadLink`, and the others come back as null.
      const fields = listFields(info.fieldNodes[0]?.selectionSet);
      const id = randomUUID();
      // Written at once, so the download shows the log as it was when the report was requested.
      files.set(id, write(findItems(kind, wanted, reader), fields, { ...wanted, scenario }));
      return [{ downloadLink: `${reader.origin}${endpoints.requestsApiBaseUrl}files/${id}.csv` }];
    };

  const rootValue = {
    calllog: answerPage('call'),
    messagelog: answerPage('message'),
    calllogReport: answerFile('call', exportCalls),
    messagelogReport: answerFile('message', exportMessages),
  };

  router.on('POST', `${endpoints.requestsApiBaseUrl}requestlog`, async (request) => {
    const [, token = ''] = (request.headers.authorization ?? '').split(' ');
    const user = scenario.users.get(tokens.read('access', token) ?? '');
    if (!user || user.isDeleted) {
      const extensions = { code: 'AUTH_NOT_AUTHORIZED' };
      return json({ errors: [{ message: 'Sign in first', extensions }] });
    }
    const { query: source, variables } = readBody(request, query);
    // Imported on the first request, so that the cloud starts faster.
    const { buildSchema, graphql } = await import('graphql');
    const answer = await graphql({
      schema: buildSchema(logSchema),
      source,
      rootValue,
      contextValue: { user, rights: rightsOf(scenario, user), origin: request.origin },
      variableValues: variables as Record<string, unknown>,
    });
    // GraphQL reports a bad query in `errors` instead of throwing. The four root fields can't be
    // null, so a failing resolver also empties `data` and leads to 400.
    return json(answer, answer.data ? 200 : 400);
  });

  /**
   * Requires no token, because browsers can't send one when the user follows a link. The random id
   * in the link is hard to guess.
   */
  router.on('GET', `${endpoints.requestsApiBaseUrl}files/:id.csv`, (request) => {
    checkQuery(request, { reportType: optional(text) });
    const body = files.get(request.params['id'] ?? '');
    // Compares with undefined, so that an empty export is still served.
    if (body === undefined) throw new Refusal(404, { message: 'There is no such file' });
    const headers = {
      'content-type': 'text/csv; charset=utf-8',
      'content-disposition': 'attachment',
    };
    return { status: 200, headers, body };
  });
}
