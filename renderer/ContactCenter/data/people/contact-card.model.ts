/**
 * Carries the contact fields that both cards display or emit.
 */
export type ContactCardInfo = {
  id: string;
  displayName: string;
  phone: string;
  avatar?: string | null;
};
