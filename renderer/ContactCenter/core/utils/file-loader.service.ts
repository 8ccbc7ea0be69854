import { HttpClient, HttpContext, type HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { REQUIRES_AUTH } from '@core/auth/requires-auth.model';
import { navigateToUrl, resolveAddress, saveAddress } from './navigate-to-url';

type DownloadOptions = { fileName?: string; withAuth?: boolean };

// There is no event for the end of a download. After a minute, the browser has certainly read the blob.
const releaseAfterMs = 60_000;

/** Saves files through the browser's downloads. */
@Service()
export class FileLoader {
  private readonly httpClient = inject(HttpClient);

  download(source: Blob | string, options: DownloadOptions = {}): void {
    if (source instanceof Blob) this.downloadBlob(source, options);
    else if (options.withAuth) this.downloadWithAuth(source);
    else this.downloadByUrl(source);
  }

  downloadWithAuth(url: string): void {
    if (!resolveAddress(url)) throw invalidAddress(url);
    const context = new HttpContext().set(REQUIRES_AUTH, true);
    this.httpClient.get(url, { context, responseType: 'blob' }).subscribe({
      next: (blob) => this.downloadBlob(blob),
      // Only the status is logged, because the address may contain a signature.
      error: ({ status }: HttpErrorResponse) =>
        console.error('[FileLoader.downloadWithAuth]:', status),
    });
  }

  downloadBlob(blob: Blob, { fileName }: DownloadOptions = {}): void {
    const address = URL.createObjectURL(blob);
    saveAddress(address, fileName);
    setTimeout(() => URL.revokeObjectURL(address), releaseAfterMs);
  }

  downloadByUrl(url: string): void {
    if (!navigateToUrl(url)) throw invalidAddress(url);
  }
}

const invalidAddress = (url: string) => new Error(`url "${url}" is not valid`);
