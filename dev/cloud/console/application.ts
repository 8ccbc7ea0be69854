import { extname } from 'node:path';
import { readFileAnswer } from '../http/files.ts';
import { type CloudAnswer, html, json, redirect } from '../http/router.ts';
import { type Service } from '../service.ts';

const serviceAddress = /https:\/\/(my|api|support)\.brevane\.example/g;

/**
 * Prepares the configuration for ordinary browsers: replaces the service's host names with this
 * cloud's address, sets options for the realtime client, and turns off the walkthroughs.
 */
export function localizeConfig(config: string, origin: string): string {
  const { hostname, port } = new URL(origin);
  const realtimeOptions = { endpoint: hostname, port: Number(port), tls: false };
  const turnOffWalkthroughs = 'delete window.config.inlineManual;';
  return `${config.replace(serviceAddress, origin)}
${turnOffWalkthroughs}
window.config.realtimeOptions = ${JSON.stringify(realtimeOptions)};
`;
}

/**
 * Matches files whose name changes with their content, such as `main-GVVAQXUN.js`. The names of
 * files in `assets` never change, even if they look similar, such as `dnc-template.csv`.
 */
const hashedFileName = /^(?!\/assets\/).*-[\w-]{8}\.\w+$/;

const notBuilt = `<!doctype html><meta charset="utf-8" /><title>Brevane</title>
<p style="font: 16px/1.5 system-ui; margin: 10vh auto; max-width: 32em">The application's page is not
built yet. Run <code>node tools/build.ts --development</code> and reload.</p>`;

/** Serves the application's page to ordinary browsers. */
export function addApplicationRoutes({ router }: Service, pageFolder: string): void {
  router.on('GET', '/ContactCenter*', async ({ path, query, origin }): Promise<CloudAnswer> => {
    const route = path.slice('/ContactCenter'.length);
    // The page expects its route after the "#" in the URL.
    const hashAddress = `/ContactCenter/#${route}${query.size > 0 ? `?${query}` : ''}`;
    if (route === '') return redirect('/ContactCenter/');
    const isStartPage = route === '/';
    if (isStartPage && query.size > 0) return redirect(hashAddress);
    const name = decodeURIComponent(isStartPage ? '/index.html' : route);
    const file = await readFileAnswer(pageFolder, name);
    const needsLocalAddresses = route === '/app.config' && origin.startsWith('http:');
    if (file && needsLocalAddresses) {
      return { ...file, body: localizeConfig(file.body.toString(), origin) };
    }
    if (file) {
      const caching = hashedFileName.test(name) ? 'max-age=31536000, immutable' : 'no-cache';
      return { ...file, headers: { ...file.headers, 'cache-control': caching } };
    }
    if (isStartPage) return { ...html(notBuilt), status: 503 };
    const isFileName = extname(route) !== '';
    if (isFileName) return json({ message: `There is no ${route}` }, 404);
    return redirect(hashAddress);
  });
}
