import { app } from 'electron';
import log from 'electron-log/node';
import { secretsRedactor } from '@bridge/redact-secrets.model';
import { logFilePath, logLine } from './log-line.model';

const tenMegabytes = 10 * 1024 * 1024;

/** Writes the host's console output into the log file. */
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
    // Writing to a closed terminal causes an error. Without this listener, logging that error would
    // cause the next one.
    for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);

    Object.assign(console, log.functions);
    console.log(`[TraceModule]: Initialized log file: ${this.logFile}`);
    return true;
  }

  /** Hides the value of this query parameter in the log, because it contains the web token. */
  static hideParameter(name: string): void {
    this.redactSecrets = secretsRedactor(name);
  }
}
