// Opens "Try five questions" in a frame on this page, which controls the app as docs/embedding.md explains. The
// browser's "Back" closes the frame. Without this script, the links open the app's own page.
for (const link of document.querySelectorAll('.try')) {
  const name = link.parentElement.querySelector('h2');
  if (navigator.language === 'en-US') name.textContent = name.textContent.replace('Maths', 'Math');  // as the app does
  link.title = `${name.textContent}: ${link.textContent}`;
}

const dialog = document.querySelector('dialog');
let frame = null;
let isGoingBack = false;

const open = link => {
  frame = Object.assign(document.createElement('iframe'), {src: link.href, title: link.title, allow: 'autoplay'});
  dialog.append(frame);
  dialog.showModal();
  frame.focus();
  history.pushState(null, '');
};
const close = () => {
  frame?.remove();  // also releases the app's lock on its stored data
  frame = null;
  isGoingBack = false;
  dialog.close();
};
// The browser only goes back some time after this call, and then closes the dialog. If the child taps again until then,
// it mustn't go back twice, because that would leave the site.
const goBack = () => {
  if (isGoingBack) return;
  isGoingBack = true;
  history.back();
};

const openWholeApp = () => {
  const app = new URL('.', frame.src);
  close();
  location.replace(app);
};
const answers = {
  Ready: () => frame.contentWindow.postMessage({call: 'NoLogin'}, location.origin),
  TriggerModalOnWebpage: openWholeApp,
  TriggerSchoolsModalOnWebpage: openWholeApp,
};
addEventListener('message', event => {
  const isFromApp = frame && event.source === frame.contentWindow && event.origin === location.origin;
  if (isFromApp) answers[event.data.call]?.();
});

addEventListener('popstate', close);
dialog.querySelector('button').onclick = goBack;
dialog.oncancel = event => {  // the Escape key
  event.preventDefault();
  goBack();
};
for (const link of document.querySelectorAll('.try'))
  link.onclick = event => {
    if (!dialog.showModal) return;  // an old browser
    event.preventDefault();
    open(link);
  };
