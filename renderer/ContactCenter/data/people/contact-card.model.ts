/** A client as the cards show it. */
export type ContactCardInfo = {
  id: string;
  displayName: string;
  phone: string;
  avatar?: string | null;
};
