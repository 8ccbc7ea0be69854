/**
 * Holds the texts of the login pages in each language and chooses the language. The English object
 * also defines the keys that a translation must have, so a new text starts here and the compiler
 * then demands it in Spanish. Code picks an entry of cultures by its key and reads the texts from
 * it. Some texts state limits, such as 6 digits or 10 minutes, but don't enforce them, so they
 * must change together with the code that does.
 */
const english = {
  signIn: 'Sign in',
  signInHint: 'Use the e-mail address of your Brevane account.',
  email: 'E-mail',
  password: 'Password',
  show: 'Show',
  hide: 'Hide',
  wrongLogin: 'This e-mail address and password don’t match. Check both and try again.',
  enterEmail: 'Enter your e-mail address',
  enterPassword: 'Enter your password',
  twoFactor: 'Two-step login',
  twoFactorHint: 'Enter the 6-digit code that your authenticator app shows now.',
  code: 'Code',
  confirm: 'Confirm',
  wrongCode: 'This code is not valid. Codes change every 30 seconds, so try the newest one.',
  noAuthenticator: 'I can’t use my authenticator',
  back: 'Back to sign in',
  reset: 'Reset two-step login',
  resetHint: 'We will send a link to your e-mail address. Open it to sign in without a code.',
  sendLink: 'Send the link',
  linkSent: 'Check your inbox',
  linkSentHint: 'The link works for 10 minutes. This local console sends no mail, so open it here:',
  openLink: 'Open the link',
  turnOff: 'Turn off two-step login?',
  turnOffHint: 'Your account then asks only for the password, until you set it up again.',
  turnOffButton: 'Turn it off',
  turnedOff: 'Two-step login is off',
  turnedOffHint: 'Choose a new password to keep your account safe.',
  continue: 'Continue',
  newPassword: 'New password',
  newPasswordHint: 'At least 6 characters.',
  shortPassword: 'Use at least 6 characters',
  savePassword: 'Save and sign in',
};

/**
 * The values have the type string rather than their exact English wording, because the object is
 * not declared as const. That lets a translation differ in wording but not in keys.
 */
export type Texts = typeof english;

/**
 * The annotation turns a missing or misspelled key into a compile error, so no page can lack a
 * Spanish text.
 */
const spanish: Texts = {
  signIn: 'Iniciar sesión',
  signInHint: 'Use el correo electrónico de su cuenta de Brevane.',
  email: 'Correo electrónico',
  password: 'Contraseña',
  show: 'Mostrar',
  hide: 'Ocultar',
  wrongLogin: 'El correo y la contraseña no coinciden. Revíselos e inténtelo de nuevo.',
  enterEmail: 'Escriba su correo electrónico',
  enterPassword: 'Escriba su contraseña',
  twoFactor: 'Verificación en dos pasos',
  twoFactorHint: 'Escriba el código de 6 dígitos que muestra su aplicación de autenticación.',
  code: 'Código',
  confirm: 'Confirmar',
  wrongCode: 'Este código no es válido. Cambia cada 30 segundos; pruebe con el más reciente.',
  noAuthenticator: 'No puedo usar mi autenticador',
  back: 'Volver al inicio de sesión',
  reset: 'Restablecer la verificación',
  resetHint: 'Le enviaremos un enlace a su correo. Ábralo para entrar sin código.',
  sendLink: 'Enviar el enlace',
  linkSent: 'Revise su correo',
  linkSentHint:
    'El enlace vale 10 minutos. Esta consola local no envía correos, así que ábralo aquí:',
  openLink: 'Abrir el enlace',
  turnOff: '¿Desactivar la verificación en dos pasos?',
  turnOffHint: 'Su cuenta pedirá solo la contraseña hasta que vuelva a configurarla.',
  turnOffButton: 'Desactivar',
  turnedOff: 'La verificación está desactivada',
  turnedOffHint: 'Elija una contraseña nueva para proteger su cuenta.',
  continue: 'Continuar',
  newPassword: 'Contraseña nueva',
  newPasswordHint: 'Al menos 6 caracteres.',
  shortPassword: 'Use al menos 6 caracteres',
  savePassword: 'Guardar e iniciar sesión',
};

/**
 * The keys also serve as the page's lang attribute and as the culture parameter of the language
 * links, so they must be valid language codes. Each name is written in its own language, for
 * readers who don't understand the current one.
 */
export const cultures = {
  en: { name: 'English', texts: english },
  es: { name: 'Español', texts: spanish },
};

/**
 * Derived from the keys, so a new entry extends the type by itself. parseCulture needs its own
 * change, or it would keep turning the new code into English.
 */
export type Culture = keyof typeof cultures;

/**
 * Accepts any input and falls back to English. The match is exact: "es" gives Spanish, while "ES",
 * "es-MX", null and undefined give "en".
 */
export const parseCulture = (value: string | undefined | null): Culture =>
  value === 'es' ? 'es' : 'en';
