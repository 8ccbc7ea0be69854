const openProtocols = ['http:', 'https:', 'blob:'];

/** Null for an address that is blank, unreadable, or of a kind that a page must not open. */
export function resolveAddress(url: string | null | undefined): URL | null {
  const address = url?.trim() ? URL.parse(url, document.baseURI) : null;
  return address && openProtocols.includes(address.protocol) ? address : null;
}

/** Saves the page's own files, and opens everything else in a new window: the page stays. */
export function navigateToUrl(url: string | null | undefined): boolean {
  const address = resolveAddress(url);
  if (!address) return false;
  if (address.origin === location.origin) saveAddress(address.href);
  else window.open(address, '_blank', 'noopener');
  return true;
}

/** Without a name the browser takes the one that comes with the file. */
export function saveAddress(address: string, fileName = ''): void {
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  link.click();
}
