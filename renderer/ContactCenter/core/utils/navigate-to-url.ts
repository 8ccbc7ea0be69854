const allowedProtocols = ['http:', 'https:', 'blob:'];

/** Returns null for an empty, invalid or unsafe URL, such as one that begins with "javascript:". */
export function resolveAddress(url: string | null | undefined): URL | null {
  const address = url?.trim() ? URL.parse(url, document.baseURI) : null;
  return address && allowedProtocols.includes(address.protocol) ? address : null;
}

/**
 * Downloads the file if the URL has this page's origin, and opens all other URLs in a new window.
 * Returns false for an invalid or unsafe URL.
 */
export function navigateToUrl(url: string | null | undefined): boolean {
  const address = resolveAddress(url);
  if (!address) return false;
  const isFileOfThisSite = address.origin === location.origin;
  if (isFileOfThisSite) startDownload(address.href);
  else window.open(address, '_blank', 'noopener');
  return true;
}

/** Downloads a file. Without `fileName`, the browser uses the name from the response. */
export function startDownload(address: string, fileName = ''): void {
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  link.click();
}
