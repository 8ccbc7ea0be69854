/**
 * Tells the parent window, as JSON messages, whether the form has unsaved changes. Submitting
 * sends nothing to a server: it clears the dirty state and reports success.
 */
const tell = (event, data = {}) => parent.postMessage(JSON.stringify({ event, data }), '*');
const form = document.querySelector('form');

tell('form-dirty', { dirty: false });
form.addEventListener('input', () => tell('form-dirty', { dirty: true }));
form.addEventListener('submit', (event) => {
  event.preventDefault();
  tell('form-dirty', { dirty: false });
  tell('notification', { message: 'Settings saved', notificationKind: 'success' });
});
addEventListener('keydown', ({ key }) => {
  if (key === 'Escape') tell('keydown-escape');
});
