/**
 * The arguments meant for the application. Unpackaged it is started by its path, which may itself
 * follow switches of the browser.
 */
export function ownArguments(commandLine: string[], isPackaged: boolean): string[] {
  const [, ...rest] = commandLine;
  return isPackaged ? rest : rest.slice(rest.findIndex((text) => !text.startsWith('-')) + 1);
}
