// Tokens and signatures travel as parameters, also of an address that is itself a parameter.
const start = String.raw`(?<=[?&#;]|%3F|%26|%23)`;
const names = String.raw`[\w.~-]*(?:token|signature)|sig`;
const value = String.raw`(?:(?!%26|%23)[^&#\s"'<>])+`;

/** Makes the function that blanks the secrets in a text; nothing is logged that has not passed it. */
export function secretsRedactor(authQueryParam: string): (text: string) => string {
  const own = authQueryParam.replace(/\W/g, String.raw`\$&`);
  const parameter = new RegExp(`${start}(${names}|${own})(=|%3D)${value}`, 'gi');
  return (text) => text.replace(parameter, '$1$2***');
}
