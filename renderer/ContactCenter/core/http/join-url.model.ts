/** Encodes the segments. Otherwise, an id that contains "/" or "?" could change the path. */
export function joinUrl(base: string, ...segments: string[]): string {
  const path = segments.map((segment) => {
    if (/^\.{0,2}$/.test(segment)) throw new Error(`"${segment}" cannot be part of an address`);
    return encodeURIComponent(segment);
  });
  return [base.replace(/\/$/, ''), ...path].join('/');
}
