// Brings the program and its content, as `pack` has packed them: first what the first screens need, the rest while the
// app runs. Scenes wait until theirs is there, and songs come when they are played.
import {isShown, say} from './cover.js';
import './hash.js';
import './pako_inflate.min.js';  // for the content at any moment, and for browsers that can't unpack the program

const unpack = bytes => self.pako.inflate(bytes);

// The site's worker has it all on the device, of one version: index.html has looked. It has also begun to read or to
// fetch what the start needs, each with its version.
const {isKept, isRead, readKept, sizes} = self;
const withVersion = name => Object.keys(sizes).find(file => file.startsWith(name)) || name;
const takeEarly = name => {
  const coming = early[name];
  early[name] = null;  // it can be used once
  return coming;
};
// What comes while a child plays lets speech pass.
const fetchFile = (name, cache) =>
  takeEarly(name) || fetch(new URL(name, import.meta.url), {cache, signal: self.line.signal, priority: 'low'});

// Of each file that the start needs: the bytes that have arrived, and how many there will be. What is on the device
// counts as one byte, so that the bar tells of what has to come.
const counts = [];
let farthest = 0;

// How much of what the start needs is there, from 0 to 1.
export const progress = () => {
  const sum = name => counts.reduce((all, count) => all + count[name], 0);
  return (farthest = Math.max(farthest, Math.min(1, sum('bytes') / sum('size'))));
};

// A network that has nothing to say for so many seconds is gone. They are counted for all files together, as many hosts
// send one after the other. A page that stands still hears nothing, so those seconds don't count.
const longestSilence = 15;
let silence = 0, onTheirWay = 0;
setInterval(() => {
  if (++silence < longestSilence || !onTheirWay) return;
  console.warn('Nothing comes');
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

// A host that is just getting a new version has files of two, and some send their first page for a missing one. So what
// comes from the network is checked while it is used, and asked for once more past the browser's cache.
class OtherVersion extends Error {}
const fetchAndUse = async (name, count, use, cache = 'default') => {
  if (!onTheirWay++) silence = 0;
  try {
    const reply = await fetchCounted(name, count, cache);
    if (isKept) return await use(reply);
    const copy = reply.clone(), used = use(reply);
    used.catch(() => {});  // whatever it has made of another file
    if (await self.hasHash(await copy.arrayBuffer(), name.split('?')[1])) return used;
  } finally {
    --onTheirWay;
  }
  if (cache === 'reload') throw new OtherVersion(`${name}: another version came`);
  return fetchAndUse(name, count, use, 'reload');
};

const bytesOf = async reply => new Uint8Array(await reply.arrayBuffer());
const unpackAside = reply => new Response(reply.body.pipeThrough(new DecompressionStream('gzip')), reply);

// Where the browser can unpack it, it is compiled while it arrives: by the worker that index.html has started, and which
// does that once.
const compile = async packed => {
  if (!self.DecompressionStream) return WebAssembly.compile(unpack(await bytesOf(packed)));
  const coming = self.compiler;
  self.compiler = null;  // at once: a second try may begin before it is ready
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

// What is on the device, kept.js uses in the same ways.
const uses = {
  compile,
  unpack: async packed => (self.DecompressionStream ? bytesOf(unpackAside(packed)) : unpack(await bytesOf(packed))),
  read: bytesOf,
};

const pause = seconds => new Promise(done => setTimeout(done, 1000 * seconds));

// On a thin line, some hosts break off what has waited for long, and a tablet may lose its network for some seconds.
// What fails is asked for again as long as the bar moves, and then for as long as a network may be silent.
const fetchPatiently = async (file, count, use) => {
  const {signal} = self.line;
  for (let reached = progress(), since = performance.now();; await pause(1)) {
    try {
      return await fetchAndUse(file, count, use);
    } catch (error) {
      if (progress() > reached) [reached, since] = [progress(), performance.now()];
      const isLost = performance.now() - since > 1000 * longestSilence;
      if (signal.aborted || error instanceof OtherVersion || isLost) throw error;
    }
  }
};

const bringForStart = async (file, size) => {
  const use = file.startsWith('kelvra') ? 'compile' : 'unpack', count = {bytes: 0, size: 1};
  counts.push(count);
  const kept = isRead && await (takeEarly(file) || readKept(file, use));
  if (!kept) return fetchPatiently(file, Object.assign(count, {size}), uses[use]);
  count.bytes = 1;
  return kept;
};
// All that index.html has asked for is received at once: whatever order the host sends it in, it is heard.
const forStart = Object.fromEntries(Object.entries(sizes).map(([file, size]) => [file, bringForStart(file, size)]));
const getForStart = (name, size) => forStart[withVersion(name)] || bringForStart(name, size);

const isHere = part => part.packed || part.content;

class Content {
  constructor({parts, files}, products) {
    this.files = files;
    const isFirst = part => part.isFirst || texts.locale.split('-')[0] === part.language;
    this.parts = parts.map(part => ({...part, isFirst: isFirst(part), name: `${part.file}?${part.hash}`, bytes: 0}));
    // Songs come when they are played, and other languages when they are chosen. Where people read Chinese, names may
    // need its fonts in any app.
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

  // After the first screens, or when a scene waits for it.
  fetchRest() {
    return (this.coming ||= this.fetchAll());
  }

  async fetchAll() {
    const waiting = this.ours.filter(part => !isHere(part));
    // The network is away. Or the host is getting a new version: that takes longer, and each try costs.
    const fetchNext = async () => {
      for (let part = waiting.shift(); part; part = waiting.shift())
        while (!isHere(part)) await this.fetchPart(part).catch(error => {
          part.isReplaced ||= error instanceof OtherVersion;
          return pause(part.isReplaced ? 60 : 2);
        });
    };
    await Promise.all(Array.from({length: isKept ? waiting.length : 4}, fetchNext));
  }

  // Unpacked when the first of its files is read.
  read(part) {
    if (!part.content) part.content = unpack(part.packed || this.fetchNow(part));
    part.packed = null;
    return part.content;
  }

  // The last resort, as it holds up the page: whoever reads a file should have waited for it. Here come only names in
  // Chinese where nobody else reads it.
  fetchNow(part) {
    console.warn(`The page stands still for ${part.name}`);
    const request = new XMLHttpRequest();
    request.open('GET', new URL(part.name, import.meta.url), false);
    request.overrideMimeType('text/plain; charset=x-user-defined');
    request.send();
    if (request.status !== 200) throw new Error(`${part.name}: ${request.status}`);
    return Uint8Array.from(request.responseText, letter => letter.charCodeAt(0));
  }

  // Of the thousands of files, a start reads a few hundred. The program's file system gets to know each when it is
  // asked for.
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
    const plain = folder.node_ops, folderMode = 0o40777, fileMode = 0o100666;
    folder.node_ops = {...plain,
      readdir: () => ['.', '..', ...entries.keys()],
      lookup: (parent, name) => {
        const entry = entries.get(name);
        if (!entry) return plain.lookup(parent, name);  // which says that there is none
        const node = plain.mknod(parent, name, entry instanceof Map ? folderMode : fileMode, 0);
        if (entry instanceof Map) this.fillWhenAsked(FS, node, entry);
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

  // The app renews its copy of the questions only with a new version. They also change without one, so it is told by a
  // file beside that copy, which has the assignments, too.
  markOldQuestions(FS, product) {
    const name = `questions${product[0].toUpperCase()}${product.slice(1)}.db`, folder = '/home/kept/kelvra' + product;
    const {hash} = this.partOf('/app/content/databases/' + name), source = `${folder}/${name}.source`;
    if (FS.analyzePath(source).exists && FS.readFile(source, {encoding: 'utf8'}) === hash) return;
    try {
      FS.mkdirTree(folder);
      FS.writeFile(`${folder}/${name}.outdated`, '');
      FS.writeFile(source, hash);
    } catch (error) {
      console.warn('The questions are not renewed:', error);  // as nothing is kept, which the app says
    }
  }

  partOf(path) {
    const file = this.files.find(([name]) => '/app/' + name === path);
    return file && this.parts[file[2]];
  }

  // How much is there of what comes up to this file, from 0 to 1.
  arrived(path) {
    const last = this.parts.indexOf(this.partOf(path));
    const waiting = this.ours.filter(part => this.parts.indexOf(part) <= last && !part.isFirst);
    if (waiting.every(isHere)) return 1;
    // The host has got a new version since this page began, which only a new start can show.
    if (waiting.some(part => part.isReplaced && !isHere(part)) && !isShown())
      say(texts.pageCannotStart, texts.pageTryAgain);
    this.fetchRest();
    const sum = count => waiting.reduce((all, part) => all + count(part), 0);
    return Math.min(0.99, sum(part => (isHere(part) ? part.size : part.bytes)) / sum(part => part.size));
  }

  // Of a song, or of texts, with all that shows them.
  laterArrived(path) {
    const [onItsWay, here, failed] = [0, 1, 2], asked = this.partOf(path);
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

// Tells the program, before its script is loaded, where its files come from, and gives the content. Fails if a file that
// the start needs can't be had.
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
      if (isKept) found.fetchRest();  // a child who comes back begins further on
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
