// The site's worker keeps all files, so that the apps open without a network. It fetches a new version behind the open
// app. The browser lets an open page keep the version that it began with; the next start begins the new one.

// Called at a start, before anything of the old version runs.
export const beginNewVersion = async () => {
  const worker = navigator.serviceWorker, next = (await worker?.getRegistration().catch(() => null))?.waiting;
  if (!next) return;
  await new Promise(goOn => {
    const {port1, port2} = new MessageChannel();
    port1.onmessage = goOn;  // another page is open with the old one
    worker.addEventListener('controllerchange', () => location.reload());
    next.postMessage('begin', [port2]);
  });
};

// Called when the app is there, so that its own files come first.
export const keepSite = async () => {
  const registration = await navigator.serviceWorker?.register('../worker.js').catch(error => console.warn(error));
  if (!registration) return;
  // On a tablet, an app can stay open for weeks.
  document.addEventListener('visibilitychange', () => document.hidden || registration.update().catch(() => {}));
};
