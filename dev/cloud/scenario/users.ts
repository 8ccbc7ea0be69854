/** Replace a user instead of changing them, because their JSON is cached for each object. */
export type User = Readonly<{
  id: number;
  guid: string;
  /** It is the login too. */
  email: string;
  password: string;
  hasTwoFactor: boolean;
  firstName: string;
  lastName: string;
  extension: string;
  /** Forwarding numbers. */
  phones: string[];
  roleId: string;
  /** The business numbers that the user may call and text from. */
  access: NumberAccess;
  /** IANA name. */
  timezone: string;
  emergencyAddress: EmergencyAddress | null;
  isOutsideUs: boolean;
  /** An uploaded picture, or a portrait drawn by this cloud. */
  avatar: Buffer | 'drawn' | null;
  /** File name of the ring tone. */
  ringtone: string;
  /** 0 for none to do; 1, 2 and 3 for no step, the first and all steps done. */
  onboardingState: number;
  createdAt: Date;
  lastLogin: Date | null;
  isDeleted: boolean;
  /** The role is one of the former permission model. */
  isLegacy: boolean;
  mayChangePassword: boolean;
  /** What managers do when the user has lost the password: set a new one, or send a message. */
  passwordHelp: 'SetPassword' | 'ResetPassword';
}>;

/** The shortest that the service takes. */
export const MIN_PASSWORD_LENGTH = 6;

export type NumberAccess = { all: boolean; calls: string[]; messages: string[] };

export const everyNumber: NumberAccess = { all: true, calls: [], messages: [] };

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
