/**
 * Returns the arguments that are meant for the application. If it isn't packaged, skips the
 * browser's switches and the application's path, which come first.
 */
export function ownArguments(commandLine: string[], isPackaged: boolean): string[] {
  const [, ...rest] = commandLine;
  return isPackaged ? rest : rest.slice(rest.findIndex((text) => !text.startsWith('-')) + 1);
}
