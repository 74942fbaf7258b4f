// Keeps the site on the device: see offline.js. `files` stands before this. It holds the address of each file below
// this one, and the hash of its content, so every version of the site has a worker of its own.
const site = registration.scope, clips = 1000;
const nameOf = request => request.url.slice(site.length).replace(/[?#].*/, '').replace(/(^|\/)index\.html$/, '$1');
const keyOf = (name, version = files) => `${site}${name}?${version[name]}`;

// What has not changed is there already. A file that arrives with other content than the list says belongs to another
// version, which the host is just getting: then this one never begins.
const fetchFile = async (kept, name) => {
  if (await kept.match(keyOf(name))) return;
  // The page has asked for program and content by the same address, so they don't come twice.
  const address = site + name + (/^(parts|chinese)\/|^kelvra\./.test(name) ? '?' + files[name] : '');
  const reply = await fetch(address, {cache: 'no-cache'});
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', await reply.clone().arrayBuffer()));
  const digits = Array.from(hash.subarray(0, 8), byte => byte.toString(16).padStart(2, '0')).join('');
  if (digits !== files[name]) throw new Error(`${name} is of another version`);
  await kept.put(keyOf(name), reply);
};
// When it is asked for. It stays from then on.
const isChinese = navigator.languages.some(name => name.startsWith('zh'));
const comesLater = name => name.startsWith('later/') || (name.startsWith('chinese/') && !isChinese);
const fetchAll = async () => {
  const kept = await caches.open('files');
  for (const name in files) if (!comesLater(name)) await fetchFile(kept, name);
};

// Every page keeps the version that it began with, though a newer one may have taken over meanwhile.
const keyOfPage = id => `${site}?${id}`;
const begin = async id => (await caches.open('pages')).put(keyOfPage(id), new Response(JSON.stringify(files)));
const versionOf = async id => {
  const list = await (await caches.open('pages')).match(keyOfPage(id));
  return list ? list.json() : files;
};
const takeOver = async () => {
  const pages = await caches.open('pages');
  for (const {id} of await clients.matchAll({includeUncontrolled: true}))
    if (!(await pages.match(keyOfPage(id)))) await begin(id);  // it was opened before there was a worker
  await clients.claim();
};

const answerFile = async (request, version) => {
  const kept = await caches.open('files'), name = nameOf(request), known = await kept.match(keyOf(name, version));
  if (known) return known;
  const reply = await fetch(request);
  if (reply.ok && comesLater(name)) await kept.put(keyOf(name, version), reply.clone());
  return reply;
};
const answerStart = async (request, id) => {
  await begin(id);
  return answerFile(request, files);
};

const forgetOldFiles = async () => {
  if (registration.installing) return;  // its files are just arriving
  const kept = await caches.open('files'), pages = await caches.open('pages'), all = await kept.keys();
  const needed = new Set(Object.keys(files).map(name => keyOf(name)));
  for (const page of await pages.keys()) {
    const id = page.url.slice(keyOfPage('').length), version = await versionOf(id);
    if (await clients.get(id)) Object.keys(version).forEach(name => needed.add(keyOf(name, version)));
    else await pages.delete(page);
  }
  for (const file of all) if (!needed.has(file.url)) await kept.delete(file);
};

// Clips come from the site or from a content bucket, under names that stay when a question changes. So those that were
// heard before count only when the network is away, or slower than a child's patience.
const isClip = request => new URL(request.url).pathname.endsWith('.mp3');
const patience = () => new Promise(done => setTimeout(done, 2000));
const answerClip = async request => {
  const kept = await caches.open('speech'), known = await kept.match(request);
  const reply = await Promise.race([fetch(request).catch(() => null), ...(known ? [patience()] : [])]);
  // A failed connection would make the app give up the clips that follow, too.
  if (!reply) return known || new Response(null, {status: 504});
  if (reply.ok) {
    await kept.delete(request);  // the latest comes last
    await kept.put(request, reply.clone());
    const all = await kept.keys();
    for (const old of all.slice(0, Math.max(0, all.length - clips))) await kept.delete(old);
  }
  return reply;
};

addEventListener('install', event => event.waitUntil(fetchAll().then(() => skipWaiting())));
addEventListener('activate', event => event.waitUntil(takeOver()));
addEventListener('fetch', event => {
  const {request, clientId, resultingClientId} = event;
  if (request.method !== 'GET') return;
  if (isClip(request)) return event.respondWith(answerClip(request));
  if (!request.url.startsWith(site)) return;
  if (request.mode !== 'navigate')
    return event.respondWith(versionOf(clientId).then(version => answerFile(request, version)));
  event.respondWith(answerStart(request, resultingClientId));
  event.waitUntil(forgetOldFiles());
});
