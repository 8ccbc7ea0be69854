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

// Objects become text as well: the library's lead to the password. The library keeps its switch
// in the browser's storage, so this holds from its first line on.
library.formatArgs = function (args) {
  args.splice(0, args.length, ...args.map(withoutCredentials));
  formatArgs.call(this, args);
};

/** Takes "*" as wildcard; false ends the output. */
export function debugSip(namespaces: string | boolean): void {
  if (namespaces === false) library.disable();
  else library.enable(namespaces === true ? 'JsSIP:*' : namespaces);
}
