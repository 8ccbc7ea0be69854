/** Appends path segments. Ids may come from outside, so none of them can reach another address. */
export function joinUrl(base: string, ...segments: string[]): string {
  const path = segments.map((segment) => {
    if (/^\.{0,2}$/.test(segment)) throw new Error(`"${segment}" cannot be part of an address`);
    return encodeURIComponent(segment);
  });
  return [base.replace(/\/$/, ''), ...path].join('/');
}
