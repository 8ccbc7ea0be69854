/** A time as ISO 8601 text, such as "2026-03-01T10:00:00Z". */
export type IsoText = string;
