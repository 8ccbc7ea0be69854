/** What became of a message. It concerns only the interaction that the message was sent from. */
export type MessageEditorEvent = {
  interactionId: string;
  /** The message has gone out, so what was sent leaves the editor. */
  clean?: boolean;
  /** The account may send no messages until then. */
  restriction?: Date;
};
