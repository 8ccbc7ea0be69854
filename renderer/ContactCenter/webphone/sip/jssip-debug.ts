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

// Objects are converted to text too, because the library's objects contain the password. This must run
// before the library is used, because its debug switch is stored in the browser and may already be on.
library.formatArgs = function (args) {
  args.splice(0, args.length, ...args.map(withoutCredentials));
  formatArgs.call(this, args);
};

/** Accepts "*" as a wildcard. False stops the output. */
export function debugSip(namespaces: string | boolean): void {
  if (namespaces === false) library.disable();
  else library.enable(namespaces === true ? 'JsSIP:*' : namespaces);
}
