/**
 * Returns the application's own arguments. In development, skips the browser's switches and the
 * application's path, which come first.
 */
export function ownArguments(commandLine: string[], isPackaged: boolean): string[] {
  const argumentsAfterProgram = commandLine.slice(1);
  if (isPackaged) return argumentsAfterProgram;
  const pathIndex = argumentsAfterProgram.findIndex((argument) => !argument.startsWith('-'));
  return argumentsAfterProgram.slice(pathIndex + 1);
}
