// URLs contain tokens and signatures as parameters. The value of a parameter can be a URL itself.
const start = String.raw`(?<=[?&#;]|%3F|%26|%23)`;
const names = String.raw`[\w.~-]*(?:token|signature)|sig`;
const value = String.raw`(?:(?!%26|%23)[^&#\s"'<>])+`;

/** Creates a function that removes tokens and signatures from text before it is logged. */
export function secretsRedactor(authQueryParam: string): (text: string) => string {
  const escapedQueryParam = authQueryParam.replace(/\W/g, String.raw`\$&`);
  const parameter = new RegExp(`${start}(${names}|${escapedQueryParam})(=|%3D)${value}`, 'gi');
  return (text) => text.replace(parameter, '$1$2***');
}
