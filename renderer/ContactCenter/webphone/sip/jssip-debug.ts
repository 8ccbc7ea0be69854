import { debug } from 'jssip';

type Debug = {
  enable(namespaces: string): void;
  disable(): void;
  formatArgs(this: unknown, args: unknown[]): void;
};

const library: Debug = debug;
const { formatArgs } = library;
const withoutCredentials = (value: unknown): string =>
  String(value).replace(/^((?:Proxy-)?Authorization:).*$/gim, '$1 …');

// Hides the credentials in the library's debug output. Objects are logged only as "[object
// Object]", because they may contain the password. This must run before the library is used,
// because its debug output may already be enabled in the browser's storage.
library.formatArgs = function (args) {
  args.splice(0, args.length, ...args.map(withoutCredentials));
  formatArgs.call(this, args);
};

/** Turns the library's debug output on or off. Namespaces can contain "*" as a wildcard. */
export function debugSip(namespaces: string | boolean): void {
  if (namespaces === false) library.disable();
  else library.enable(namespaces === true ? 'JsSIP:*' : namespaces);
}
