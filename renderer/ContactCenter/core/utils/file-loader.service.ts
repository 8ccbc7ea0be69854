import { HttpClient, HttpContext, type HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { REQUIRES_AUTH } from '@core/auth/requires-auth.model';
import { firstValueFrom } from 'rxjs';
import { navigateToUrl, resolveAddress, startDownload } from './navigate-to-url';

type DownloadOptions = { fileName?: string; withAuth?: boolean };

// Browsers don't report when a download ends, so the blob is kept for a minute.
const releaseAfterMs = 60_000;

/** Downloads files. A URL of another site opens in a new window, unless `withAuth` is set. */
@Service()
export class FileLoader {
  private readonly httpClient = inject(HttpClient);

  /** Resolves to false if the file couldn't be loaded. */
  download(source: Blob | string, options: DownloadOptions = {}): Promise<boolean> {
    if (typeof source === 'string' && options.withAuth) {
      return this.downloadWithAuth(source, options);
    }
    if (source instanceof Blob) this.downloadBlob(source, options);
    else this.downloadByUrl(source);
    return Promise.resolve(true);
  }

  downloadWithAuth(url: string, options: DownloadOptions = {}): Promise<boolean> {
    if (!resolveAddress(url)) throw invalidAddress(url);
    const context = new HttpContext().set(REQUIRES_AUTH, true);
    const request = this.httpClient.get(url, { context, responseType: 'blob' });
    return firstValueFrom(request).then(
      (blob) => {
        this.downloadBlob(blob, options);
        return true;
      },
      ({ status }: HttpErrorResponse) => {
        // Logs only the status, because the URL may contain a signature.
        console.error('[FileLoader.downloadWithAuth]:', status);
        return false;
      },
    );
  }

  downloadBlob(blob: Blob, { fileName }: DownloadOptions = {}): void {
    const address = URL.createObjectURL(blob);
    startDownload(address, fileName);
    setTimeout(() => URL.revokeObjectURL(address), releaseAfterMs);
  }

  downloadByUrl(url: string): void {
    if (!navigateToUrl(url)) throw invalidAddress(url);
  }
}

const invalidAddress = (url: string) => new Error(`url "${url}" is not valid`);
