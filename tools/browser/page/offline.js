// The site's worker keeps all files, so that the apps open without a network. It fetches a new version behind the open
// app, and the next start begins it. Called when the app is there, so that its own files come first.
export const keepSite = async () => {
  const registration = await navigator.serviceWorker?.register('../worker.js').catch(error => console.warn(error));
  if (!registration) return;
  // On a tablet, an app can stay open for weeks.
  document.addEventListener('visibilitychange', () => document.hidden || registration.update().catch(() => {}));
};
