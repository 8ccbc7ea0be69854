import { flag, listOf, nullable, optional, phone, record, text } from '../http/shape.ts';

export const emergencyAddress = record({
  house_number: text,
  street_name: text,
  address_line_2: optional(text),
  city: text,
  state_code: text,
  zip: text,
  country: text,
});

/**
 * Requests use this format to say which business numbers a user may use. In responses, each number
 * is an object instead of a string.
 */
export const numberAccess = record({ all: flag, calls: listOf(phone), messages: listOf(phone) });

export const userUpdate = record({
  avatar_base64: optional(nullable(text)),
  profile: record({
    first_name: optional(text),
    last_name: optional(text),
    email: optional(text),
    extension: optional(nullable(text)),
    phones: optional(listOf(nullable(phone))),
    timezone_id: optional(text),
    role: optional(nullable(text)),
    non_us_country: optional(flag),
  }),
  emergency_address: optional(nullable(emergencyAddress)),
  access_settings: optional(nullable(numberAccess)),
});
