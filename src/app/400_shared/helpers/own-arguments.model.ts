/**
 * Returns the arguments for the application. If the application isn't packaged, its path comes first, and
 * there may be switches for the browser before the path.
 */
export function ownArguments(commandLine: string[], isPackaged: boolean): string[] {
  const [, ...rest] = commandLine;
  return isPackaged ? rest : rest.slice(rest.findIndex((text) => !text.startsWith('-')) + 1);
}
