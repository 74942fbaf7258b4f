// Keeps the site on the device: see offline.js. `files` stands before this. It holds the address of each file below
// this one, and the hash of its content, so every version of the site has a worker of its own.
const site = registration.scope, speech = site + 'speech/', clips = 1000;
const nameOf = request => request.url.slice(site.length).replace(/[?#].*/, '').replace(/(^|\/)index\.html$/, '$1');
const keyOf = name => `${site}${name}?${files[name]}`;

// What has not changed is there already. A file that arrives with other content than the list says belongs to another
// version, which the host is just getting: then this one never begins.
const fetchFile = async (kept, name) => {
  if (await kept.match(keyOf(name))) return;
  const reply = await fetch(site + name, {cache: 'no-cache'});
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', await reply.clone().arrayBuffer()));
  const digits = Array.from(hash.subarray(0, 8), byte => byte.toString(16).padStart(2, '0')).join('');
  if (digits !== files[name]) throw new Error(`${name} is of another version`);
  await kept.put(keyOf(name), reply);
};
const fetchAll = async () => {
  const kept = await caches.open('files');
  for (const name in files) await fetchFile(kept, name);
};
const forgetOldFiles = async () => {
  const kept = await caches.open('files'), needed = new Set(Object.keys(files).map(keyOf));
  for (const request of await kept.keys()) if (!needed.has(request.url)) await kept.delete(request);
};

// Said by a page that is just starting. It gets an answer if the old version has to stay for another one.
const begin = async answer => {
  const pages = await clients.matchAll({type: 'window', includeUncontrolled: true});
  if (pages.filter(page => page.url.startsWith(site)).length > 1) answer.postMessage('later');
  else skipWaiting();
};

const answerFile = async request => (await (await caches.open('files')).match(keyOf(nameOf(request)))) || fetch(request);
// Clips that were heard lately can be heard again without a network.
const answerClip = async request => {
  const kept = await caches.open('speech'), known = await kept.match(request);
  if (known) return known;
  const reply = await fetch(request);
  if (reply.ok) {
    await kept.put(request, reply.clone());
    const all = await kept.keys();
    for (const old of all.slice(0, Math.max(0, all.length - clips))) await kept.delete(old);
  }
  return reply;
};

addEventListener('install', event => event.waitUntil(fetchAll()));
// A page of the first visit, too, belongs to this version from now on.
addEventListener('activate', event => event.waitUntil(forgetOldFiles().then(() => clients.claim())));
addEventListener('message', event => event.waitUntil(begin(event.ports[0])));
addEventListener('fetch', event => {
  const {request} = event;
  if (request.method !== 'GET' || !request.url.startsWith(site)) return;
  if (nameOf(request) in files) event.respondWith(answerFile(request));
  else if (request.url.startsWith(speech)) event.respondWith(answerClip(request));
});
