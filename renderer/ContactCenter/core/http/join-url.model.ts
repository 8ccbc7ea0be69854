function encodeSegment(segment: string): string {
  const wouldChangePath = ['', '.', '..'].includes(segment);
  if (wouldChangePath) throw new Error(`"${segment}" cannot be part of an address`);
  return encodeURIComponent(segment);
}

/** Joins and encodes the parts of a URL. Without encoding, an id with "/" would change the path. */
export function joinUrl(base: string, ...segments: string[]): string {
  const baseWithoutSlash = base.replace(/\/$/, '');
  return [baseWithoutSlash, ...segments.map(encodeSegment)].join('/');
}
