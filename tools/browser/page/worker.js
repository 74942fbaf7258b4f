// The service worker, which keeps the site on the device: see offline.js. `make-worker` puts `files` and hash.js before
// this. `files` has each file's relative address and the hash of its content, so every version of the site has a
// different worker.
const site = registration.scope;
const maxClips = 1000;
const nameOf = request => request.url.slice(site.length).replace(/[?#].*/, '').replace(/(^|\/)index\.html$/, '$1');
// The program is stored unpacked if the browser can do that, so that it starts sooner.
const isUnpacked = name => name === 'kelvra.packed' && self.DecompressionStream;
const keyOf = (name, hash = files[name]) => `${site}${isUnpacked(name) ? 'kelvra.wasm' : name}?${hash}`;
// Stores bytes, because Chromium doesn't store a stream unless several gigabytes are free.
const asKept = async (name, reply) => {
  if (!isUnpacked(name)) return reply;
  const program = new Response(reply.body.pipeThrough(new DecompressionStream('gzip')));
  return new Response(await program.arrayBuffer(), {headers: {'Content-Type': 'application/wasm'}});
};
// Doesn't fail if the disk is full, because the page can still use the reply.
const keep = async (kept, key, reply) => {
  try {
    await kept.put(key, await reply);
  } catch (error) {
    console.warn(error);
  }
};

// Skips files that are already stored. If a file's content doesn't match the list, it may come from the browser's
// cache, so we fetch it again. If it still doesn't match, the host is just getting another version, and this one is
// never installed.
const fetchFile = async (kept, name) => {
  if (await kept.match(keyOf(name))) return;
  // The page has asked for most files by the same address, so they aren't downloaded twice.
  const hasVersion = /^(parts|chinese)\/|^[^/]+\.(css|js|packed)$/.test(name);
  const address = site + name + (hasVersion ? '?' + files[name] : '');
  for (const cache of ['no-cache', 'reload']) {
    const reply = await fetch(address, {cache, priority: 'low'});  // speech comes first
    const isRightFile = await hasHash(await reply.clone().arrayBuffer(), files[name]);
    if (isRightFile) return kept.put(keyOf(name), await asKept(name, reply));
  }
  throw new Error(`${name} belongs to another version`);
};
// These files are fetched when the app asks for them, and then stay.
const isChinese = navigator.languages.some(name => name.startsWith('zh'));
const comesLater = name => name.startsWith('later/') || (name.startsWith('chinese/') && !isChinese);
const fetchAll = async () => {
  const kept = await caches.open('files');
  for (const name in files) if (!comesLater(name)) await fetchFile(kept, name);
};

// Each page keeps the version that it was opened with, even if a newer worker has taken over in the meantime.
const keyOfPage = id => `${site}?${id}`;
const begin = async id => {
  const note = new Response(JSON.stringify(files), {headers: {Date: new Date().toUTCString()}});
  await keep(await caches.open('pages'), keyOfPage(id), note);
};
// Returns true if the page is open. In its first minute, this is always true, because some browsers don't know a page
// yet when they ask for its first file.
const isOpen = async (id, note) => {
  const age = Date.now() - Date.parse(note.headers.get('Date'));
  return age < 60000 || clients.get(id);
};
const versionOf = async id => {
  const list = await (await caches.open('pages')).match(keyOfPage(id));
  return list ? list.json() : files;
};
const takeOver = async () => {
  const pages = await caches.open('pages');
  for (const {id} of await clients.matchAll({includeUncontrolled: true}))
    if (!(await pages.match(keyOfPage(id)))) await begin(id);  // the page was opened before there was a worker
  await clients.claim();
};

// Most requests have the file's hash in the address. If the file isn't stored yet, fetches it and checks the hash,
// because the host may have another version by now.
const answerFile = async (request, id) => {
  const name = nameOf(request);
  const hash = /\?([0-9a-f]{16})$/.exec(request.url)?.[1] || (await versionOf(id))[name];
  const address = `${site}${name}?${hash}`;
  const kept = await caches.open('files');
  const stored = await kept.match(address);
  if (stored) return stored;
  return hash ? fetchLater(kept, address, name, hash) : fetch(request);
};
// Passes the file on while it arrives. At the end, checks and stores it, or lets the request fail.
const fetchLater = async (kept, address, name, hash) => {
  const reply = await fetch(address, {cache: 'reload'});
  if (!reply.ok) return reply;
  const pieces = [];
  const body = reply.body.pipeThrough(new TransformStream({
    transform: (bytes, stream) => {
      pieces.push(bytes);
      stream.enqueue(bytes);
    },
    flush: async () => {
      const whole = new Blob(pieces);
      const isRightFile = await hasHash(await whole.arrayBuffer(), hash);
      if (!isRightFile) throw new Error(`${address} belongs to another version`);
      await keep(kept, keyOf(name, hash), asKept(name, new Response(whole, reply)));
    },
  }));
  return new Response(body, reply);
};
const answerStart = async (request, id) => {
  await begin(id);
  return await (await caches.open('files')).match(keyOf(nameOf(request))) || fetch(request);
};

// Other copies of the site on this host use the same caches, and may be in a subfolder of this one.
const isOurs = address => {
  const [folder] = /^([^/]*\/)?/.exec(address.slice(site.length));
  return address.startsWith(site) && Object.keys(files).some(name => name.startsWith(folder));
};
const forgetOldFiles = async () => {
  if (registration.installing) return;  // the files of a new version are just arriving
  const kept = await caches.open('files');
  const pages = await caches.open('pages');
  const storedFiles = await kept.keys();
  const needed = new Set(Object.keys(files).map(name => keyOf(name)));
  for (const page of await pages.keys()) {
    if (!page.url.startsWith(keyOfPage(''))) continue;
    const id = page.url.slice(keyOfPage('').length);
    const note = await pages.match(page);
    if (!note) continue;  // another page has just opened, and is tidying up, too
    const version = await note.json();
    if (await isOpen(id, note)) Object.keys(version).forEach(name => needed.add(keyOf(name, version[name])));
    else await pages.delete(page);
  }
  for (const file of storedFiles) if (isOurs(file.url) && !needed.has(file.url)) await kept.delete(file);
};

// Clips come from the site or from a storage bucket, and keep their name when a question changes. So a stored clip is
// only used if the host fails, or if it's slower than a child's patience.
const isClip = request => new URL(request.url).pathname.endsWith('.mp3');
const patience = () => new Promise(done => setTimeout(done, 2000));
const answerClip = async request => {
  const kept = await caches.open('speech');
  const stored = await kept.match(request);
  const latest = fetch(request).catch(() => null);
  const reply = await (stored ? Promise.race([latest, patience()]) : latest);
  if (reply?.ok) await keepClip(kept, request, reply.clone());
  // A host that is busy, or a network's filter, may send another error although the clip still exists.
  const isLatest = reply?.ok || reply?.status === 404;
  if (isLatest || (reply && !stored)) return reply;
  // Clips that were played before there was a service worker are only in the browser's cache. If there's none, we
  // return an error, because a failed connection would make the app give up on later clips, too.
  return stored || fetch(request, {cache: 'force-cache'}).catch(() => new Response(null, {status: 504}));
};
const keepClip = async (kept, request, reply) => {
  await kept.delete(request);  // moves the clip to the end of the list, because the oldest ones are deleted
  await keep(kept, request, reply);
  const all = await kept.keys();
  const tooMany = Math.max(0, all.length - maxClips);
  for (const old of all.slice(0, tooMany)) await kept.delete(old);
};

addEventListener('install', event => event.waitUntil(fetchAll().then(() => skipWaiting())));
addEventListener('activate', event => event.waitUntil(takeOver()));
addEventListener('fetch', event => {
  const {request, clientId, resultingClientId} = event;
  if (request.method !== 'GET') return;
  if (isClip(request)) return event.respondWith(answerClip(request));
  if (!request.url.startsWith(site)) return;
  if (request.mode !== 'navigate') return event.respondWith(answerFile(request, clientId));
  event.respondWith(answerStart(request, resultingClientId));
  event.waitUntil(forgetOldFiles());
});
