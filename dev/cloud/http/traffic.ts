import { type CloudAnswer, type CloudRequest, escapePattern, json } from './router.ts';

export type LoggedRequest = {
  time: string;
  method: string;
  /** The address by which the caller reached the cloud, with path and query. */
  url: string;
  path: string;
  headers: Record<string, string>;
  /** JSON bodies are parsed, others are text; of files only the size is kept. */
  body: unknown;
  /** 0 until the response is sent, and when the connection was cut. */
  status: number;
};

/** Changes how matching requests are handled. Only the first rule that matches applies. */
export type TrafficRule = {
  /** `*` stands for any run of characters. */
  path: string;
  method?: string;
  /** Without it the rule applies to every request. */
  times?: number;
  /** The service does at once what was asked; the rest of the rule is about its response alone. */
  isCarriedOut?: boolean;
  /** Removing the rule ends the wait at once. */
  delayInMs?: number;
  /** Cuts the connection instead of sending a response. */
  disconnect?: boolean;
  /** Replaces the service's response. */
  answer?: { status?: number; headers?: Record<string, string>; body?: unknown };
  /** Merged into the service's JSON response. */
  change?: Record<string, unknown>;
};

type ActiveRule = TrafficRule & { id: number; left: number; removed: AbortController };

const LOG_LIMIT = 20_000;

const toPattern = (path: string): RegExp =>
  new RegExp(`^${path.split('*').map(escapePattern).join('.*')}$`);

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const layOver = (value: unknown, change: unknown): unknown => {
  if (!isRecord(value) || !isRecord(change)) return change;
  const changed = Object.entries(change).map(([key, part]) => [key, layOver(value[key], part)]);
  return { ...value, ...Object.fromEntries(changed) };
};

const wait = (ms: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      signal.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    signal.addEventListener('abort', end);
    if (signal.aborted) end();
  });

const parseBody = ({ headers, body }: CloudRequest): unknown => {
  if (headers['content-type']?.startsWith('multipart/')) return `A file of ${body.length} bytes`;
  const text = body.toString('utf8');
  if (!headers['content-type']?.includes('json')) return text;
  try {
    return JSON.parse(text);
  } catch {
    return text; // broken JSON is logged as text
  }
};

/** Logs the requests and applies the rules of the control API. */
export class Traffic {
  private readonly log: LoggedRequest[] = [];
  private rules: ActiveRule[] = [];
  private lastId = 0;

  addRule(rule: TrafficRule): number {
    const id = ++this.lastId;
    const removed = new AbortController();
    this.rules.push({ ...rule, id, left: rule.times ?? Infinity, removed });
    return id;
  }

  removeRules(ids?: number[]): void {
    const isLeaving = ({ id }: ActiveRule) => !ids || ids.includes(id);
    this.rules.filter(isLeaving).forEach(({ removed }) => removed.abort());
    this.rules = this.rules.filter((rule) => !isLeaving(rule));
  }

  requests(path = '*'): LoggedRequest[] {
    const pattern = toPattern(path);
    return this.log.filter((request) => pattern.test(request.path));
  }

  forget(): void {
    this.log.length = 0;
  }

  /** Returns null when the connection is to be cut. */
  async pass(
    request: CloudRequest,
    url: string,
    answer: (request: CloudRequest) => Promise<CloudAnswer>,
  ): Promise<CloudAnswer | null> {
    const entry = this.remember(request, url);
    const rule = this.take(request);
    const done = rule?.isCarriedOut ? await answer(request) : undefined;
    if (rule?.delayInMs) await wait(rule.delayInMs, rule.removed.signal);
    if (rule?.disconnect) return null;
    const result = rule?.answer ? standIn(rule.answer) : (done ?? (await answer(request)));
    entry.status = result.status;
    if (!rule?.change) return result;
    const changed = layOver(JSON.parse(result.body.toString()), rule.change);
    return { ...result, body: JSON.stringify(changed) };
  }

  private remember(request: CloudRequest, url: string): LoggedRequest {
    const headers = Object.entries(request.headers).map(([name, value]) => [name, String(value)]);
    const entry = {
      time: new Date().toISOString(),
      method: request.method,
      url,
      path: request.path,
      headers: Object.fromEntries(headers),
      body: parseBody(request),
      status: 0,
    };
    this.log.push(entry);
    if (this.log.length > LOG_LIMIT) this.log.splice(0, LOG_LIMIT / 10);
    return entry;
  }

  private take({ path, method }: CloudRequest): ActiveRule | undefined {
    const rule = this.rules.find(
      (candidate) =>
        candidate.left > 0 &&
        (candidate.method ?? method) === method &&
        toPattern(candidate.path).test(path),
    );
    if (rule) rule.left -= 1;
    return rule;
  }
}

const standIn = ({ status = 200, headers = {}, body }: NonNullable<TrafficRule['answer']>) => {
  const plain = typeof body === 'string' ? { status, headers: {}, body } : json(body, status);
  return { ...plain, headers: { ...plain.headers, ...headers } };
};
