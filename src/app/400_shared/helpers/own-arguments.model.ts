/**
 * Returns the arguments for the application. If it is not packaged, they begin after the path of
 * the application, which may follow switches of the browser.
 */
export function ownArguments(commandLine: string[], isPackaged: boolean): string[] {
  const [, ...rest] = commandLine;
  return isPackaged ? rest : rest.slice(rest.findIndex((text) => !text.startsWith('-')) + 1);
}
