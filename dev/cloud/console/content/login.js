// Stores the computer's time zone. The application warns users whose profile has another time zone.
document.cookie = `brevane_clock=${new Date().getTimezoneOffset()}; Path=/Panel`;

for (const toggle of document.querySelectorAll('.toggle')) {
  toggle.addEventListener('click', () => {
    const input = toggle.parentElement.querySelector('input');
    const isHidden = input.type === 'password';
    input.type = isHidden ? 'text' : 'password';
    toggle.textContent = isHidden ? toggle.dataset.hide : toggle.dataset.show;
    input.focus();
  });
}

const form = document.querySelector('form');
form?.addEventListener('submit', () => {
  form.classList.add('sending');
});
// Makes the form usable again when the user returns with the browser's back button.
window.addEventListener('pageshow', () => form?.classList.remove('sending'));
