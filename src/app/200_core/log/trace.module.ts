import { app } from 'electron';
import log from 'electron-log/node';
import { secretsRedactor } from '@bridge/redact-secrets.model';
import { logFilePath, logLine } from './log-line.model';

const tenMegabytes = 10 * 1024 * 1024;

/** Puts the log file behind the host's console, so everything logged anywhere lands in it. */
export class TraceModule {
  static isInitialized = false;
  static readonly date = new Date();
  static readonly logFile = logFilePath(app.getPath('logs'), app.getVersion(), TraceModule.date);

  private static redactSecrets = secretsRedactor('webtoken');

  static init(): boolean {
    if (this.isInitialized) return false;
    this.isInitialized = true;

    const { console: terminal, file } = log.transports;
    terminal.format = file.format = ({ data, message }) => [
      this.redactSecrets(logLine(message.level, data, message.date)),
    ];
    file.resolvePathFn = () => this.logFile;
    file.maxSize = tenMegabytes;
    // A closed terminal reports an error, which would be logged to it again.
    for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);

    Object.assign(console, log.functions);
    console.log(`[TraceModule]: Initialized log file: ${this.logFile}`);
    return true;
  }

  /** Once the deployment is known, its own name for the web token is blanked as well. */
  static hideParameter(name: string): void {
    this.redactSecrets = secretsRedactor(name);
  }
}
