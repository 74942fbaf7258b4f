// "Try five questions": the app plays them in a frame of this page, which directs it as docs/embedding.md says. The
// browser's way back closes it. Without this script the links open the app's own page.
for (const link of document.querySelectorAll('.try')) {
  const name = link.parentElement.querySelector('h2');
  if (navigator.language === 'en-US') name.textContent = name.textContent.replace('Maths', 'Math');  // as the app does
  link.title = `${name.textContent}: ${link.textContent}`;
}

const dialog = document.querySelector('dialog');
let frame = null;

const open = link => {
  frame = Object.assign(document.createElement('iframe'), {src: link.href, title: link.title, allow: 'autoplay'});
  dialog.append(frame);
  dialog.showModal();
  frame.focus();
  history.pushState(null, '');
};
const close = () => {
  frame?.remove();  // and with it the app's hold on what it has stored
  frame = null;
  dialog.close();
};

const goOn = () => {
  const app = new URL('.', frame.src);
  close();
  location.replace(app);
};
const answers = {
  Ready: () => frame.contentWindow.postMessage({call: 'NoLogin'}, location.origin),
  TriggerModalOnWebpage: goOn,
  TriggerSchoolsModalOnWebpage: goOn,
};
addEventListener('message', event => {
  if (frame && event.source === frame.contentWindow && event.origin === location.origin) answers[event.data.call]?.();
});

addEventListener('popstate', close);
dialog.querySelector('button').onclick = () => history.back();
dialog.oncancel = event => {  // the key Escape
  event.preventDefault();
  history.back();
};
for (const link of document.querySelectorAll('.try'))
  link.onclick = event => {
    if (!dialog.showModal) return;  // an old browser
    event.preventDefault();
    open(link);
  };
