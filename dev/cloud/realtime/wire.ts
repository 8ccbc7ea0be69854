/** The realtime service's message types that the page and this cloud use. */
export const ACTIONS = {
  HEARTBEAT: 0,
  ACK: 1,
  NACK: 2,
  CONNECTED: 4,
  DISCONNECTED: 6,
  CLOSE: 7,
  CLOSED: 8,
  ERROR: 9,
  ATTACH: 10,
  ATTACHED: 11,
  DETACH: 12,
  DETACHED: 13,
  PRESENCE: 14,
  MESSAGE: 15,
  AUTH: 17,
} as const;

const ENTER = 2;
const PRESENT = 1;
const UPDATE = 4;
/**
 * Accepts the three actions that add a member to the presence set or keep it there. Any other
 * action gives false.
 */
export const isEntering = ({ action }: PresenceEntry): boolean =>
  action === ENTER || action === PRESENT || action === UPDATE;

/**
 * Bits of a message's `flags` number. `RESUMED` is 4 and `ALL_MODES` is 983040 (bits 16 to 19).
 * They share no bit, so both can be sent together as 983044.
 */
export const FLAGS = {
  RESUMED: 1 << 2,
  /** The page may publish, subscribe, enter the presence set and see who is present. */
  ALL_MODES: 0b1111 << 16,
} as const;

export type PresenceEntry = { action: number; clientId?: string; data?: unknown };

export type WireError = { code: number; statusCode: number; message: string };

/**
 * `satisfies` checks the shape of each entry but keeps the exact keys, so a misspelt error name
 * does not compile.
 */
export const ERRORS = {
  TOKEN_EXPIRED: { code: 40142, statusCode: 401, message: 'The token has expired' },
  NOT_ALLOWED: { code: 40160, statusCode: 401, message: 'The token does not allow this channel' },
  NOT_OFFERED: {
    code: 40000,
    statusCode: 400,
    message: 'This cloud takes no messages from clients',
  },
} satisfies Record<string, WireError>;

/**
 * One type covers all actions, so only `action` is required and other fields must be checked
 * before use.
 */
export type WireMessage = {
  action: number;
  id?: string;
  channel?: string;
  channelSerial?: string;
  connectionId?: string;
  connectionDetails?: Record<string, unknown>;
  msgSerial?: number;
  count?: number;
  flags?: number;
  error?: WireError;
  auth?: { accessToken?: string };
  timestamp?: number;
  presence?: (PresenceEntry & { id?: string; connectionId?: string; timestamp?: number })[];
  messages?: { id: string; name: string; data: string }[];
};
