// Fetches the program and its content in the parts that `pack` has made: first those for the first screens, and the
// rest while the app runs. Scenes wait for their content, and songs are fetched when they're played.
import {isShown, say} from './cover.js';
import './hash.js';
import './pako_inflate.min.js';  // unpacks content synchronously, and the program if the browser can't

const unpack = bytes => self.pako.inflate(bytes);

// `isKept` means that the service worker has all the files of one version on the device. index.html has checked this,
// and has also started to read or fetch the files needed at startup, with their version in the address.
const {isKept, isRead, readKept, sizes} = self;
const withVersion = name => Object.keys(sizes).find(file => file.startsWith(name)) || name;
const takeEarly = name => {
  const coming = early[name];
  early[name] = null;  // a reply can only be read once
  return coming;
};
// Has a low priority, so that speech comes first while a child plays.
const fetchFile = (name, cache) =>
  takeEarly(name) || fetch(new URL(name, import.meta.url), {cache, signal: self.line.signal, priority: 'low'});

// For each file needed at startup, how many bytes have arrived, and how many there will be. A file on the device counts
// as one byte, so that the bar shows what must be downloaded.
const counts = [];
let farthest = 0;

// Returns how much of the files needed at startup has arrived, from 0 to 1.
export const progress = () => {
  const sum = name => counts.reduce((all, count) => all + count[name], 0);
  return (farthest = Math.max(farthest, Math.min(1, sum('bytes') / sum('size'))));
};

// If nothing arrives for this many seconds, the network is gone. We count them for all files together, because many
// hosts send one after the other. Seconds in which the page is frozen don't count, because nothing can arrive then.
const longestSilence = 15;
let silence = 0, downloads = 0;
setInterval(() => {
  silence++;
  const hasStalled = downloads > 0 && silence >= longestSilence;
  if (!hasStalled) return;
  console.warn('The download has stalled');
  silence = 0;
  self.line.abort();
  self.line = new AbortController();
}, 1000);

const fetchCounted = async (name, count, cache) => {
  const reply = await fetchFile(name, cache);
  if ([403, 404, 410].includes(reply.status)) throw new OtherVersion(`${name} is gone`);
  if (!reply.ok) throw new Error(`${name}: ${reply.status}`);
  count.bytes = 0;
  return new Response(reply.body.pipeThrough(new TransformStream({
    transform: (bytes, stream) => {
      silence = 0;
      count.bytes += bytes.length;
      stream.enqueue(bytes);
    },
  })), {headers: {'Content-Type': 'application/wasm'}});
};

// While a host gets a new version, it has files of two versions, and some hosts send their home page for a missing
// file. So we check each file from the network while it's being used. If it's the wrong one, we fetch it once more
// without the browser's cache.
class OtherVersion extends Error {}
const fetchAndUse = async (name, count, use, cache = 'default') => {
  if (downloads === 0) silence = 0;
  downloads++;
  try {
    const reply = await fetchCounted(name, count, cache);
    if (isKept) return await use(reply);
    const copy = reply.clone();
    const used = use(reply);
    used.catch(() => {});  // ignore errors, because it may be the wrong file
    const [, hash] = name.split('?');
    const isRightFile = await self.hasHash(await copy.arrayBuffer(), hash);
    if (isRightFile) return used;
  } finally {
    downloads--;
  }
  if (cache === 'reload') throw new OtherVersion(`${name}: the host has another version`);
  return fetchAndUse(name, count, use, 'reload');
};

const bytesOf = async reply => new Uint8Array(await reply.arrayBuffer());
const unpackAside = reply => new Response(reply.body.pipeThrough(new DecompressionStream('gzip')), reply);

// Compiles the program while it arrives, if the browser can unpack it. The worker that index.html has started does
// that, but only once.
const compile = async packed => {
  if (!self.DecompressionStream) return WebAssembly.compile(unpack(await bytesOf(packed)));
  const coming = self.compiler;
  self.compiler = null;  // now, because a second try may begin before the worker is ready
  const worker = await coming;
  if (!worker) return WebAssembly.compileStreaming(unpackAside(packed));
  const program = new Promise((done, fail) => {
    worker.onmessage = ({data}) => (data instanceof WebAssembly.Module ? done(data) : fail(new Error(data)));
  });
  try {
    await packed.body.pipeTo(new WritableStream({
      write: piece => worker.postMessage(piece),
      close: () => worker.postMessage(null),
    }));
    return await program;
  } finally {
    worker.terminate();
  }
};

// kept.js has the same functions for files that are on the device.
const uses = {
  compile,
  unpack: async packed => (self.DecompressionStream ? bytesOf(unpackAside(packed)) : unpack(await bytesOf(packed))),
  read: bytesOf,
};

const pause = seconds => new Promise(done => setTimeout(done, 1000 * seconds));

// On a slow connection, some hosts cancel requests that have waited for a long time, and a tablet may lose its network
// for some seconds. So we try again as long as the bar moves, and after that until the network counts as gone.
const fetchPatiently = async (file, count, use) => {
  const {signal} = self.line;
  let lastProgress = progress();
  let lastMoved = performance.now();
  while (true) {
    try {
      return await fetchAndUse(file, count, use);
    } catch (error) {
      if (progress() > lastProgress) {
        lastProgress = progress();
        lastMoved = performance.now();
      }
      const isNetworkGone = signal.aborted || performance.now() - lastMoved > 1000 * longestSilence;
      if (isNetworkGone || error instanceof OtherVersion) throw error;
    }
    await pause(1);
  }
};

const bringForStart = async (file, size) => {
  const use = file.startsWith('kelvra') ? 'compile' : 'unpack';
  const count = {bytes: 0, size: 1};
  counts.push(count);
  const kept = isRead && await (takeEarly(file) || readKept(file, use));
  if (kept) {
    count.bytes = 1;
    return kept;
  }
  count.size = size;
  return fetchPatiently(file, count, uses[use]);
};
// Receives all files that index.html has asked for at the same time, because the host can send them in any order.
const forStart = Object.fromEntries(Object.entries(sizes).map(([file, size]) => [file, bringForStart(file, size)]));
const getForStart = (name, size) => forStart[withVersion(name)] || bringForStart(name, size);

const isHere = part => part.packed || part.content;

class Content {
  constructor({parts, files}, products) {
    this.files = files;
    const isFirst = part => part.isFirst || texts.locale.split('-')[0] === part.language;
    this.parts = parts.map(part => ({...part, isFirst: isFirst(part), name: `${part.file}?${part.hash}`, bytes: 0}));
    // Songs are fetched when they're played, and other languages when they're chosen. But if somebody reads Chinese,
    // names may need its fonts in any app.
    const comesLater = part => part.file.startsWith('later/') || (part.language && !part.isFirst);
    const isForNames = part => part.language === 'zh' && navigator.languages.some(name => name.startsWith('zh'));
    this.ours = this.parts.filter(part =>
      (!part.product || products.includes(part.product)) && (!comesLater(part) || isForNames(part)));
  }

  async fetchFirst() {
    await Promise.all(this.ours.filter(part => part.isFirst).map(async part => {
      part.content = await getForStart(part.name, part.size);
    }));
  }

  async fetchPart(part) {
    part.packed = isRead && await readKept(part.name, 'read') || await fetchAndUse(part.name, part, uses.read);
  }

  // Called after the first screens, or when a scene waits for its content.
  fetchRest() {
    return (this.coming ||= this.fetchAll());
  }

  async fetchAll() {
    const waiting = this.ours.filter(part => !isHere(part));
    // If a fetch fails, try again after two seconds, because the network may be down. If the file is from another
    // version, the host is being updated, which takes longer. Each attempt downloads the whole file, so then wait a
    // minute.
    const fetchUntilHere = async part => {
      while (!isHere(part)) {
        try {
          await this.fetchPart(part);
        } catch (error) {
          part.isReplaced ||= error instanceof OtherVersion;
          await pause(part.isReplaced ? 60 : 2);
        }
      }
    };
    const fetchNextOnes = async () => {
      while (waiting.length) await fetchUntilHere(waiting.shift());
    };
    const atOnce = isKept ? waiting.length : 4;
    await Promise.all(Array.from({length: atOnce}, fetchNextOnes));
  }

  // Returns the part's content. It's unpacked when the first of its files is read.
  read(part) {
    if (!part.content) part.content = unpack(part.packed || this.fetchNow(part));
    part.packed = null;
    return part.content;
  }

  // A last resort, because it freezes the page. Callers should wait for a file before they read it. This only happens
  // for Chinese names if nobody here reads Chinese.
  fetchNow(part) {
    console.warn(`The page is blocked until ${part.name} has arrived`);
    const request = new XMLHttpRequest();
    request.open('GET', new URL(part.name, import.meta.url), false);
    request.overrideMimeType('text/plain; charset=x-user-defined');
    request.send();
    if (request.status !== 200) throw new Error(`${part.name}: ${request.status}`);
    return Uint8Array.from(request.responseText, letter => letter.charCodeAt(0));
  }

  // A start only reads a few hundred of the thousands of files. So we only add a file to the program's file system when
  // the program asks for it.
  mount(FS) {
    const tree = new Map();
    for (const file of this.files) {
      const folders = file[0].split('/'), name = folders.pop();
      const inner = folders.reduce((outer, folder) => {
        if (!outer.has(folder)) outer.set(folder, new Map());
        return outer.get(folder);
      }, tree);
      inner.set(name, file);
    }
    FS.mkdir('/app');
    this.fillWhenAsked(FS, FS.lookupPath('/app').node, tree);
  }

  fillWhenAsked(FS, folder, entries) {
    const folderMode = 0o40777, fileMode = 0o100666;
    const plain = folder.node_ops;
    folder.node_ops = {...plain,
      readdir: () => ['.', '..', ...entries.keys()],
      lookup: (parent, name) => {
        const entry = entries.get(name);
        if (!entry) return plain.lookup(parent, name);  // throws the error for a missing file
        const isFolder = entry instanceof Map;
        const node = plain.mknod(parent, name, isFolder ? folderMode : fileMode, 0);
        if (isFolder) this.fillWhenAsked(FS, node, entry);
        else this.giveContent(FS, node, entry);
        return node;
      },
    };
  }

  giveContent(FS, node, [, size, number, start]) {
    const inputOutputError = 29;
    node.usedBytes = size;
    Object.defineProperty(node, 'contents', {
      configurable: true,
      get: () => {
        try {
          return this.read(this.parts[number]).subarray(start, start + size);
        } catch (error) {
          console.error(error);
          throw new FS.ErrnoError(inputOutputError);
        }
      },
      set: value => Object.defineProperty(node, 'contents', {value, writable: true}),
    });
  }

  // The app only renews its copy of the questions for a new version of the app. But questions can also change without
  // one, so we mark the copy as outdated with a file next to it. We can't delete the copy, because it has the
  // assignments, too.
  markOldQuestions(FS, product) {
    const name = `questions${product[0].toUpperCase()}${product.slice(1)}.db`;
    const {hash} = this.partOf('/app/content/databases/' + name);
    const folder = '/home/kept/kelvra' + product;
    const source = `${folder}/${name}.source`;
    const isUpToDate = FS.analyzePath(source).exists && FS.readFile(source, {encoding: 'utf8'}) === hash;
    if (isUpToDate) return;
    try {
      FS.mkdirTree(folder);
      FS.writeFile(`${folder}/${name}.outdated`, '');
      FS.writeFile(source, hash);
    } catch (error) {
      console.warn('The questions could not be updated:', error);  // nothing can be stored, and the app says so
    }
  }

  partOf(path) {
    const file = this.files.find(([name]) => '/app/' + name === path);
    return file && this.parts[file[2]];
  }

  // Returns how much has arrived of all parts up to the one with this file, from 0 to 1.
  arrived(path) {
    const last = this.parts.indexOf(this.partOf(path));
    const waiting = this.ours.filter(part => this.parts.indexOf(part) <= last && !part.isFirst);
    if (waiting.every(isHere)) return 1;
    // The host has got a new version since this page was loaded. Only a reload can show it.
    const needsReload = waiting.some(part => part.isReplaced && !isHere(part));
    if (needsReload && !isShown()) say(texts.pageCannotStart, texts.pageTryAgain);
    this.fetchRest();
    const sum = count => waiting.reduce((total, part) => total + count(part), 0);
    const bytesHere = sum(part => (isHere(part) ? part.size : part.bytes));
    const allBytes = sum(part => part.size);
    return Math.min(0.99, bytesHere / allBytes);
  }

  // Returns the state of a song, or of a language's texts and everything needed to show them. Fetches what is missing.
  laterArrived(path) {
    const [onItsWay, here, failed] = [0, 1, 2];
    const asked = this.partOf(path);
    const needed = this.parts.filter(part => part === asked || (asked?.language && part.language === asked.language));
    if (needed.every(isHere)) return here;
    if (asked.state === failed) {
      asked.state = undefined;
      return failed;
    }
    if (asked.state === undefined) {
      asked.state = onItsWay;
      Promise.all(needed.filter(part => !isHere(part)).map(part => this.fetchPart(part)))
        .catch(() => { asked.state = failed; });
    }
    return onItsWay;
  }
}

// Tells the program where its files come from, and returns the content. Must be called before the program's script is
// loaded. Fails if a file needed at startup can't be fetched.
export const giveFiles = async (Module, products) => {
  const program = getForStart('kelvra.packed');
  Module.instantiateWasm = (imports, done) => {
    program.then(compiled => WebAssembly.instantiate(compiled, imports)).then(done);
    return {};
  };
  const content = getForStart('parts/list.packed')
    .then(async list => {
      const found = new Content(JSON.parse(new TextDecoder().decode(list)), products);
      await found.fetchFirst();
      if (isKept) found.fetchRest();  // a returning child soon needs more than the first screens
      return found;
    });
  Module.preRun = () => {
    Module.addRunDependency('content');
    content.then(found => {
      found.mount(Module.FS);
      Module.arrived = path => found.arrived(path);
      Module.laterArrived = path => found.laterArrived(path);
      Module.fetchRest = () => found.fetchRest();
      Module.removeRunDependency('content');
    });
  };
  return (await Promise.all([content, program]))[0];
};
