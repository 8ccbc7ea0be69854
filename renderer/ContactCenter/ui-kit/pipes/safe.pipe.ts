/*
 * Runs a value through Angular's sanitizer and wraps the result, so that the template binding
 * accepts it as it is. Frame addresses take another path: they are compared with the application's
 * own addresses, then used unchanged or replaced by an empty page.
 */
import { inject, Pipe, type PipeTransform, SecurityContext } from '@angular/core';
import { DomSanitizer, type SafeValue } from '@angular/platform-browser';
import { WINDOW } from '@core/platform/window';

type SafeType = 'html' | 'style' | 'url' | 'resourceUrl';

/**
 * Lets a template bind HTML, styles and URLs that Angular would otherwise change or reject. Removes
 * scripts from HTML, and allows only frames of this application and the web console.
 */
@Pipe({ name: 'safe' })
export class SafePipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);
  private readonly window = inject(WINDOW);

  transform(value: string, type: SafeType = 'html'): SafeValue {
    // The sanitizer returns null for a null value, which becomes an empty string here. Sanitizing
    // must come before the bypass calls, because they only wrap their argument.
    const sanitize = (context: SecurityContext) => this.sanitizer.sanitize(context, value) ?? '';
    switch (type) {
      case 'html':
        return this.sanitizer.bypassSecurityTrustHtml(sanitize(SecurityContext.HTML));
      case 'style':
        return this.sanitizer.bypassSecurityTrustStyle(sanitize(SecurityContext.STYLE));
      case 'url':
        return this.sanitizer.bypassSecurityTrustUrl(sanitize(SecurityContext.URL));
      case 'resourceUrl':
        if (this.isOwnAddress(value)) return this.sanitizer.bypassSecurityTrustResourceUrl(value);
        console.warn('[SafePipe.transform]: A frame of another site was refused');
        return this.sanitizer.bypassSecurityTrustResourceUrl('about:blank');
    }
  }

  private isOwnAddress(address: string): boolean {
    const { location, config } = this.window;
    // A path such as `/help` needs the page's address as its base, because `URL.parse` returns
    // null for a relative address alone.
    const toOrigin = (url: string) => URL.parse(url, location.href)?.origin;
    const ownAddresses = [location.origin, config?.appUrl, config?.webuiBaseUrl];
    return ownAddresses.some(
      (ownAddress) => ownAddress && toOrigin(ownAddress) === toOrigin(address),
    );
  }
}
