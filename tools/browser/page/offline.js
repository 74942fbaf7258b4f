// Starts the service worker, which stores all files, so that the apps open without a network. It fetches a new version
// in the background, and the next launch uses it. Called once the app is open, so that its own files come first.
export const keepSite = async () => {
  const registration = await navigator.serviceWorker?.register('../worker.js').catch(error => console.warn(error));
  if (!registration) return;
  // Look for a new version whenever the app is shown again, because on a tablet it can stay open for weeks.
  document.addEventListener('visibilitychange', () => document.hidden || registration.update().catch(() => {}));
};
