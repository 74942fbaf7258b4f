// Keeps the site on the device: see offline.js. `files` stands before this, and hash.js. It holds the address of each
// file below this one, and the hash of its content, so every version of the site has a worker of its own.
const site = registration.scope, clips = 1000;
const nameOf = request => request.url.slice(site.length).replace(/[?#].*/, '').replace(/(^|\/)index\.html$/, '$1');
// The program is kept unpacked, where the browser can do that: then it starts sooner.
const isUnpacked = name => name === 'kelvra.packed' && self.DecompressionStream;
const keyOf = (name, hash = files[name]) => `${site}${isUnpacked(name) ? 'kelvra.wasm' : name}?${hash}`;
// As bytes: with less than some gigabytes free, Chromium keeps no stream.
const asKept = async (name, reply) => {
  if (!isUnpacked(name)) return reply;
  const program = new Response(reply.body.pipeThrough(new DecompressionStream('gzip')));
  return new Response(await program.arrayBuffer(), {headers: {'Content-Type': 'application/wasm'}});
};
// On a full disk, what has come is still handed over.
const keep = async (kept, key, reply) => {
  try {
    await kept.put(key, await reply);
  } catch (error) {
    console.warn(error);
  }
};

// What has not changed is there already. A file that arrives with other content than the list says belongs to another
// version, which the host is just getting: then this one never begins. It may also be what the browser has kept.
const fetchFile = async (kept, name) => {
  if (await kept.match(keyOf(name))) return;
  // The page has asked for most by the same address, so they don't come twice.
  const address = site + name + (/^(parts|chinese)\/|^[^/]+\.(css|js|packed)$/.test(name) ? '?' + files[name] : '');
  for (const cache of ['no-cache', 'reload']) {
    const reply = await fetch(address, {cache, priority: 'low'});  // speech passes
    if (await hasHash(await reply.clone().arrayBuffer(), files[name]))
      return kept.put(keyOf(name), await asKept(name, reply));
  }
  throw new Error(`${name} is of another version`);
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
const begin = async id => {
  const note = new Response(JSON.stringify(files), {headers: {Date: new Date().toUTCString()}});
  await keep(await caches.open('pages'), keyOfPage(id), note);
};
// Some browsers don't know a page yet when they ask for its first file.
const isOpen = async (id, note) => Date.now() - Date.parse(note.headers.get('Date')) < 60000 || clients.get(id);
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

// Most files that the app asks for have their hash in the address. By now the host may have another version of them.
const answerFile = async (request, id) => {
  const name = nameOf(request), hash = /\?([0-9a-f]{16})$/.exec(request.url)?.[1] || (await versionOf(id))[name];
  const kept = await caches.open('files'), address = `${site}${name}?${hash}`;
  return await kept.match(address) || (hash ? fetchLater(kept, address, name, hash) : fetch(request));
};
// Handed on while it arrives. It ends when it has been checked and kept, or fails.
const fetchLater = async (kept, address, name, hash) => {
  const reply = await fetch(address, {cache: 'reload'}), pieces = [];
  if (!reply.ok) return reply;
  const body = reply.body.pipeThrough(new TransformStream({
    transform: (bytes, stream) => {
      pieces.push(bytes);
      stream.enqueue(bytes);
    },
    flush: async () => {
      const whole = new Blob(pieces);
      if (!await hasHash(await whole.arrayBuffer(), hash)) throw new Error(`${address} is of another version`);
      await keep(kept, keyOf(name, hash), asKept(name, new Response(whole, reply)));
    },
  }));
  return new Response(body, reply);
};
const answerStart = async (request, id) => {
  await begin(id);
  return await (await caches.open('files')).match(keyOf(nameOf(request))) || fetch(request);
};

// Other copies of the site on this host keep theirs in the same place. They may stand in a folder of this one.
const isOurs = address => {
  const [folder] = /^([^/]*\/)?/.exec(address.slice(site.length));
  return address.startsWith(site) && Object.keys(files).some(name => name.startsWith(folder));
};
const forgetOldFiles = async () => {
  if (registration.installing) return;  // its files are just arriving
  const kept = await caches.open('files'), pages = await caches.open('pages'), all = await kept.keys();
  const needed = new Set(Object.keys(files).map(name => keyOf(name)));
  for (const page of await pages.keys()) {
    if (!page.url.startsWith(keyOfPage(''))) continue;
    const id = page.url.slice(keyOfPage('').length), note = await pages.match(page);
    if (!note) continue;  // another page has just begun, and tidies up, too
    const version = await note.json();
    if (await isOpen(id, note)) Object.keys(version).forEach(name => needed.add(keyOf(name, version[name])));
    else await pages.delete(page);
  }
  for (const file of all) if (isOurs(file.url) && !needed.has(file.url)) await kept.delete(file);
};

// Clips come from the site or from a content bucket, under names that stay when a question changes. So those that were
// heard before count only when the network is away, or slower than a child's patience.
const isClip = request => new URL(request.url).pathname.endsWith('.mp3');
const patience = () => new Promise(done => setTimeout(done, 2000));
const answerClip = async request => {
  const kept = await caches.open('speech'), known = await kept.match(request);
  const reply = await Promise.race([fetch(request).catch(() => null), ...(known ? [patience()] : [])]);
  // What was heard before there was a worker, only the browser has kept. A failed connection would make the app give up
  // the clips that follow, too.
  if (!reply) return known || fetch(request, {cache: 'force-cache'}).catch(() => new Response(null, {status: 504}));
  if (reply.ok) {
    await kept.delete(request);  // the latest comes last
    await keep(kept, request, reply.clone());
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
  if (request.mode !== 'navigate') return event.respondWith(answerFile(request, clientId));
  event.respondWith(answerStart(request, resultingClientId));
  event.waitUntil(forgetOldFiles());
});
