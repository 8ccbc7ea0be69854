import { type CloudAnswer, type CloudRequest, escapePattern, json } from './router.ts';

export type LoggedRequest = {
  time: string;
  method: string;
  /** The complete URL, including the query. */
  url: string;
  path: string;
  headers: Record<string, string>;
  /** Parsed JSON, or the text of any other body. For uploaded files, only their size. */
  body: unknown;
  /** 0 if the cloud hasn't responded yet, has cut the connection, or has failed with an error. */
  status: number;
};

/** Changes how matching requests are handled. If several rules match, only the first applies. */
export type TrafficRule = {
  /** `*` matches any characters. */
  path: string;
  method?: string;
  /** The number of requests that the rule applies to. By default, there is no limit. */
  times?: number;
  /**
   * If true, the service processes the request immediately, and the rule only affects the response.
   * By default, the service processes the request after the delay, or not at all if the rule
   * contains `disconnect` or `answer`.
   */
  isCarriedOut?: boolean;
  /** The delay ends early if the rule is removed. */
  delayInMs?: number;
  /** Cuts the connection instead of sending a response. */
  disconnect?: boolean;
  /** Replaces the service's response. */
  answer?: { status?: number; headers?: Record<string, string>; body?: unknown };
  /** Merged into the service's JSON response. */
  change?: Record<string, unknown>;
};

type ActiveRule = TrafficRule & { id: number; remainingTimes: number; removal: AbortController };

const LOG_LIMIT = 20_000;

const toPattern = (path: string): RegExp =>
  new RegExp(`^${path.split('*').map(escapePattern).join('.*')}$`);

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const mergeDeep = (value: unknown, change: unknown): unknown => {
  if (!isRecord(value) || !isRecord(change)) return change;
  const changed = Object.entries(change).map(([key, part]) => [key, mergeDeep(value[key], part)]);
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
    return text; // Broken JSON is logged as text.
  }
};

/** Logs requests, and applies the rules that tests have added through the control API. */
export class Traffic {
  private readonly log: LoggedRequest[] = [];
  private rules: ActiveRule[] = [];
  private lastId = 0;

  addRule(rule: TrafficRule): number {
    const id = ++this.lastId;
    const removal = new AbortController();
    this.rules.push({ ...rule, id, remainingTimes: rule.times ?? Infinity, removal });
    return id;
  }

  removeRules(ids?: number[]): void {
    const mustBeRemoved = ({ id }: ActiveRule) => !ids || ids.includes(id);
    this.rules.filter(mustBeRemoved).forEach(({ removal }) => removal.abort());
    this.rules = this.rules.filter((rule) => !mustBeRemoved(rule));
  }

  requests(path = '*'): LoggedRequest[] {
    const pattern = toPattern(path);
    return this.log.filter((request) => pattern.test(request.path));
  }

  clearLog(): void {
    this.log.length = 0;
  }

  /** Logs a request and applies the matching rule. Returns null if the connection must be cut. */
  async handle(
    request: CloudRequest,
    url: string,
    carryOutRequest: () => Promise<CloudAnswer>,
  ): Promise<CloudAnswer | null> {
    const loggedRequest = this.logRequest(request, url);
    const rule = this.takeMatchingRule(request);
    const answerBeforeDelay = rule?.isCarriedOut ? await carryOutRequest() : null;
    if (rule?.delayInMs) await wait(rule.delayInMs, rule.removal.signal);
    if (rule?.disconnect) return null;
    const answer = rule?.answer
      ? toAnswer(rule.answer)
      : (answerBeforeDelay ?? (await carryOutRequest()));
    loggedRequest.status = answer.status;
    if (!rule?.change) return answer;
    const changedBody = mergeDeep(JSON.parse(answer.body.toString()), rule.change);
    return { ...answer, body: JSON.stringify(changedBody) };
  }

  private logRequest(request: CloudRequest, url: string): LoggedRequest {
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
    // Removes many old entries at once, because removing them one by one would be slow.
    if (this.log.length > LOG_LIMIT) this.log.splice(0, LOG_LIMIT / 10);
    return entry;
  }

  private takeMatchingRule({ path, method }: CloudRequest): ActiveRule | undefined {
    const rule = this.rules.find(
      (candidate) =>
        candidate.remainingTimes > 0 &&
        (candidate.method ?? method) === method &&
        toPattern(candidate.path).test(path),
    );
    if (rule) rule.remainingTimes -= 1;
    return rule;
  }
}

const toAnswer = ({ status = 200, headers = {}, body }: NonNullable<TrafficRule['answer']>) => {
  const plain = typeof body === 'string' ? { status, headers: {}, body } : json(body, status);
  return { ...plain, headers: { ...plain.headers, ...headers } };
};
