import { app } from 'electron';
import type { FormatParams } from 'electron-log';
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
    const formatEntry = ({ data, message }: FormatParams) => [
      this.redactSecrets(logLine(message.level, data, message.date)),
    ];
    terminal.format = formatEntry;
    file.format = formatEntry;
    file.resolvePathFn = () => this.logFile;
    file.maxSize = tenMegabytes;
    // If the terminal is closed, logging causes an error. Without these listeners, that error would
    // be logged and cause another one, in an endless loop.
    const ignoreError = () => undefined;
    process.stdout.on('error', ignoreError);
    process.stderr.on('error', ignoreError);

    Object.assign(console, log.functions);
    console.log(`[TraceModule]: Initialized log file: ${this.logFile}`);
    return true;
  }

  /** Hides the value of a secret query parameter in the log. */
  static hideParameter(name: string): void {
    this.redactSecrets = secretsRedactor(name);
  }
}
