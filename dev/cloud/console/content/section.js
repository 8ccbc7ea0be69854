// Posts a button's ready-made JSON message to the parent window when clicked.
for (const button of document.querySelectorAll('[data-message]')) {
  button.addEventListener('click', () => parent.postMessage(button.dataset.message, '*'));
}
