// Brings the program and its content, as `pack` has packed them: first what the first screens need, the rest while the
// app runs. Every file can be opened from the beginning. One that is read before it has arrived is fetched at once.
import './pako_inflate.min.js';  // for the content at any moment, and for browsers that can't unpack the program

const addressOf = name => new URL(name, import.meta.url);
const unpack = bytes => self.pako.inflate(bytes);

const counts = [];  // of each file that the start needs: the bytes that have arrived, and how many there will be
let farthest = 0;

// How much of what the start needs is there, from 0 to 1.
export const progress = () => {
  const sum = name => counts.reduce((all, count) => all + count[name], 0);
  return (farthest = Math.max(farthest, Math.min(1, sum('bytes') / (sum('size') || Infinity))));
};

const fetchCounted = async name => {
  const reply = await fetch(addressOf(name));
  if (!reply.ok) throw new Error(`${name}: ${reply.status}`);
  const count = {bytes: 0, size: +reply.headers.get('Content-Length')};
  counts.push(count);
  return new Response(reply.body.pipeThrough(new TransformStream({
    transform: (bytes, next) => {
      count.bytes += bytes.length;
      next.enqueue(bytes);
    },
  })), {headers: {'Content-Type': 'application/wasm'}});
};
const bytesOf = async reply => new Uint8Array(await reply.arrayBuffer());
const unpackAside = reply => reply.body.pipeThrough(new DecompressionStream('gzip'));

// Where the browser can unpack it, it is compiled while it arrives.
const fetchProgram = async () => {
  const packed = await fetchCounted('kelvra.packed');
  if (!self.DecompressionStream) return WebAssembly.compile(unpack(await bytesOf(packed)));
  return WebAssembly.compileStreaming(new Response(unpackAside(packed), {headers: packed.headers}));
};

class Content {
  constructor({parts, files}, product) {
    this.files = files;
    this.parts = parts.map(part => ({...part, name: `${part.file}?${part.hash}`}));
    // Tunes come when they are played, and fonts for Chinese when it is shown.
    this.ours = this.parts.filter(part => (!part.product || part.product === product) && !part.file.startsWith('later/'));
  }

  async fetchFirst() {
    // What the site's worker has kept comes at once, but it isn't asked when the program can't wait: see fetchNow.
    const isKept = !!navigator.serviceWorker?.controller;
    await Promise.all(this.ours.filter(part => part.isFirst || isKept).map(async part => {
      const reply = await fetchCounted(part.name);
      if (part.isFirst && self.DecompressionStream) part.bytes = await bytesOf(new Response(unpackAside(reply)));
      else part.packed = await bytesOf(reply);
    }));
  }

  async fetchRest() {
    const waiting = this.ours.filter(part => !part.packed && !part.bytes);
    const fetchNext = async () => {
      for (let part = waiting.shift(); part; part = waiting.shift()) {
        while (!part.packed && !part.bytes) {
          const reply = await fetch(addressOf(part.name)).catch(() => null);
          const packed = reply && reply.ok && (await bytesOf(reply).catch(() => null));
          if (packed) part.packed = packed;
          else await new Promise(done => setTimeout(done, 3000));  // the network is away
        }
      }
    };
    await Promise.all([fetchNext(), fetchNext(), fetchNext()]);
  }

  // Unpacked when the first of its files is read.
  read(part) {
    if (!part.bytes) part.bytes = unpack(part.packed || this.fetchNow(part));
    part.packed = null;
    return part.bytes;
  }

  // The program can't wait otherwise while it reads a file.
  fetchNow(part) {
    console.info(`The app waits for ${part.name}`);
    const request = new XMLHttpRequest();
    request.open('GET', addressOf(part.name), false);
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

  // How much is there of what comes up to this file, from 0 to 1.
  arrived(path) {
    const file = this.files.find(([name]) => '/app/' + name === path);
    const parts = file ? this.ours.filter(part => this.parts.indexOf(part) <= file[2]) : [];
    const sum = some => some.reduce((all, part) => all + part.size, 0);
    return parts.length ? sum(parts.filter(part => part.packed || part.bytes)) / sum(parts) : 1;
  }
}

// Tells the program, before its script is loaded, where its files come from. Fails if one that the start needs can't be
// had.
export const giveFiles = async (Module, product) => {
  const program = fetchProgram();
  Module.instantiateWasm = (imports, done) => {
    program.then(compiled => WebAssembly.instantiate(compiled, imports)).then(done);
    return {};
  };
  const content = fetch(addressOf('parts/list.packed'), {cache: 'no-cache'}).then(bytesOf)
    .then(async packed => {
      const found = new Content(JSON.parse(new TextDecoder().decode(unpack(packed))), product);
      await found.fetchFirst();
      return found;
    });
  Module.preRun = () => {
    Module.addRunDependency('content');
    content.then(found => {
      found.mount(Module.FS);
      Module.arrived = path => found.arrived(path);
      Module.onRuntimeInitialized = () => found.fetchRest();
      Module.removeRunDependency('content');
    });
  };
  await Promise.all([program, content]);
};
