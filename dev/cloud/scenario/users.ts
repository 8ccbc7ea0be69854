/** Never change a user object. Replace it with a copy, because its JSON is cached. */
export type User = Readonly<{
  id: number;
  guid: string;
  /** Users log in with this address. */
  email: string;
  password: string;
  hasTwoFactor: boolean;
  firstName: string;
  lastName: string;
  extension: string;
  /** The numbers to which calls are forwarded. */
  phones: string[];
  roleId: string;
  /** The business numbers that the user may call and text from. */
  access: NumberAccess;
  /** An IANA name, such as "America/Chicago". */
  timezone: string;
  emergencyAddress: EmergencyAddress | null;
  isOutsideUs: boolean;
  /** An uploaded picture, or a portrait drawn by this cloud. */
  avatar: Buffer | 'drawn' | null;
  /** The file name of the ringtone. */
  ringtone: string;
  /**
   * The progress of the onboarding. 0: not needed, 1: not started, 2: first step done, 3: finished.
   */
  onboardingState: number;
  createdAt: Date;
  lastLogin: Date | null;
  isDeleted: boolean;
  /** Whether the user's role belongs to the old permission model. */
  isLegacy: boolean;
  mayChangePassword: boolean;
  /** How managers help with a forgotten password: by setting a new one, or by sending an email. */
  passwordHelp: 'SetPassword' | 'ResetPassword';
}>;

export const MIN_PASSWORD_LENGTH = 6;

export type NumberAccess = { all: boolean; calls: string[]; messages: string[] };

export const everyNumber: NumberAccess = { all: true, calls: [], messages: [] };
export const noNumbers: NumberAccess = { all: false, calls: [], messages: [] };

export type EmergencyAddress = {
  house_number: string;
  street_name: string;
  address_line_2?: string;
  city: string;
  state_code: string;
  zip: string;
  country: string;
};

export const getFullName = ({ firstName, lastName }: User): string => `${firstName} ${lastName}`;
