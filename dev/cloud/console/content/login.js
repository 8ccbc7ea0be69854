// The application tells its users when this clock is not that of their time zone.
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
// Back to the page from the browser's memory: the form can be sent again.
window.addEventListener('pageshow', () => form?.classList.remove('sending'));
