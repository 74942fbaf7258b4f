// The folder whose files stay. The program works on files in memory; what it has changed in a turn goes to the browser's
// database at the end of that turn, as one transaction. So it is on the disk at once, all of it or nothing.
mergeInto(LibraryManager.library, {
  $Kept__deps: ['$FS', '$MEMFS'],
  $Kept: {
    // What the database of this name holds.
    read: async name => {
      let files;
      const begin = async database => {
        Kept.database = database;
        const stored = await Kept.readAll(), isGone = ([path, content]) => content === Kept.gone || path === Kept.trial;
        files = stored.filter(entry => !isGone(entry));
        await Kept.tryOut();
        Kept.clear([Kept.trial, ...stored.filter(isGone).map(([path]) => path)]);
      };
      try {
        await Kept.within(10000, Kept.openDatabase(name, indexedDB)).then(begin).catch(error => {
          if (Kept.database && Kept.isConnected()) throw error;
          return Kept.within(10000, Kept.openAgain(name, true)).then(begin);
        });
        return {files, isFull: false};
      } catch (error) {
        console.error('Nothing can be stored in this browser:', error);
        if (!files) Kept.database = null;  // what it may hold has to stay
        return {files: files || [], isFull: true};
      }
    },
    // Fills the folder with it.
    open: (folder, {files, isFull}) => {
      Kept.changed = new Set();  // files
      Kept.removed = new Set();  // names
      Kept.stored = new Map(files.map(([path]) => [path, null]));  // names, and the transaction that put `gone` there
      Kept.folder = folder;
      FS.mkdirTree(folder);
      Kept.root = FS.mount(Kept.type, {}, folder);
      for (const [path, bytes] of files) {
        FS.mkdirTree(folder + path.slice(0, path.lastIndexOf('/')));
        FS.writeFile(folder + path, bytes);
      }
      Kept.changed.clear();
      Kept.isFull = isFull;
      if (Kept.database) Kept.database.onclose = Kept.connectAgain;
      // Who has made room mostly starts the app again at once. While the page is being left, it is too late: Safari then
      // stores nothing, and Chromium no large file. Tablets may tell only that it is hidden, and shown again.
      addEventListener('beforeunload', Kept.tryAgain);
      document.addEventListener('visibilitychange', Kept.tryAgain);
    },

    openDatabase: (name, factory, mayCreate = true) => new Promise((done, fail) => {
      const request = factory.open(name, 1);
      request.onupgradeneeded = () => {
        const {transaction, result: database} = request;
        if (!mayCreate) return transaction.abort();
        if (!database) return;  // the connection was lost just now
        database.createObjectStore('files');
        // Kept half made with a page that was left, it would be closed to the next start.
        const undo = () => {
          database.close();
          transaction.abort();
        };
        addEventListener('pagehide', undo);
        transaction.oncomplete = () => removeEventListener('pagehide', undo);
      };
      request.onsuccess = () => done(request.result);
      request.onerror = request.onblocked = () => fail(request.error);
    }),

    // Safari keeps a page that was left as it stood, and the next start would wait for ever for what is open there.
    // So each transaction is committed at once.
    readAll: () => new Promise((done, fail) => {
      const transaction = Kept.database.transaction('files'), store = transaction.objectStore('files');
      const paths = store.getAllKeys(), contents = store.getAll();
      transaction.commit();
      transaction.onabort = () => fail(transaction.error);
      // Of much work, Chromium brings the contents only after the transaction is complete.
      contents.onsuccess = () => done(paths.result.map((path, i) => [path, contents.result[i]]));
    }),

    // So that a child hears at the start, before it works, that nothing more fits in. A day's work is smaller than this.
    tryOut: () => new Promise((done, fail) => {
      const transaction = Kept.database.transaction('files', 'readwrite', {durability: 'relaxed'});
      transaction.objectStore('files').put(new Uint8Array(1 << 20), Kept.trial);
      transaction.commit();
      transaction.onabort = () => fail(transaction.error);
      transaction.oncomplete = done;
    }),
    trial: '/trial',

    // Of a page that is just being left, Safari carries out what it deletes, but not what it puts. So nothing is deleted
    // beside a `put`: a file that is gone is put as this first. Earlier versions of the app read it as an empty file.
    gone: '',
    clear: paths => {
      try {
        const transaction = Kept.database.transaction('files', 'readwrite');
        paths.forEach(path => transaction.objectStore('files').delete(path));
        transaction.commit();
      } catch {}  // the connection is lost, and the next start does it
    },

    // What finds no room stays in memory, with all that is written later, and is tried again: somebody may make some
    // while the child goes on in this page.
    keep: () => {
      if (!Kept.database || Kept.connecting || Kept.nextTry) return;
      if (!Kept.changed.size && !Kept.removed.size) return;
      const changed = [...Kept.changed], removed = [...Kept.removed];
      Kept.changed.clear();
      Kept.removed.clear();
      const failed = error => {
        changed.filter(node => node.parent.contents[node.name] === node).forEach(node => Kept.changed.add(node));
        removed.filter(path => !FS.analyzePath(Kept.folder + path).exists).forEach(path => Kept.removed.add(path));
        if (Kept.isConnected()) Kept.noteFull(error);
        else Kept.connectAgain();
      };
      let transaction;
      try {
        transaction = Kept.database.transaction('files', 'readwrite', {durability: 'strict'});
        const store = transaction.objectStore('files');
        const put = (path, content) => {
          store.put(content, path);
          Kept.stored.set(path, content === Kept.gone ? transaction : null);
        };
        removed.filter(path => Kept.stored.has(path)).forEach(path => put(path, Kept.gone));
        changed.forEach(node => put(Kept.pathOf(node), MEMFS.getFileDataAsTypedArray(node).slice()));
        transaction.commit();  // by itself it would wait for a page that may just be leaving
        transaction.onabort = () => failed(transaction.error);
        transaction.oncomplete = () => {
          Kept.isFull = false;
          // What was written there since stays, and what has gone again waits for its own transaction.
          const gone = removed.filter(path => Kept.stored.get(path) === transaction);
          gone.forEach(path => Kept.stored.delete(path));
          if (gone.length) Kept.clear(gone);
        };
      } catch (error) {
        try {
          transaction.abort();  // or the browser would store the half that it has got
        } catch {}  // it never began, or has ended
        failed(error);
      }
    },
    nextTry: 0,
    isFull: false,
    noteFull: error => {
      if (!Kept.isFull) console.error('The work is not stored:', error);
      Kept.isFull = true;
      // The program gets no turn while the page is hidden, and room is made in another one.
      if (!Kept.nextTry) Kept.nextTry = setTimeout(Kept.tryAgain, 5000);
    },
    tryAgain: () => {
      if (!Kept.nextTry) return;
      clearTimeout(Kept.nextTry);
      Kept.nextTry = 0;
      Kept.keep();
    },

    isConnected: () => {
      try {
        return !!Kept.database.transaction('files');
      } catch {
        return false;
      }
    },
    // What was on its way may be lost: all files are written, and at once, since the page may just be leaving.
    connectAgain: () => {
      if (Kept.connecting) return;
      Kept.removed = new Set(Kept.stored.keys());
      Kept.noteAll(Kept.root, file => Kept.changed.add(file));
      Kept.connecting = Kept.within(10000, Kept.openAgain(Kept.database.name, false)).then(database => {
        Kept.database = database;
        database.onclose = Kept.connectAgain;
        Kept.nextTry = 0;
      }).catch(Kept.noteFull).then(() => {
        Kept.connecting = null;
        Kept.keep();
      });
    },
    within: (ms, opening) => Promise.race([
      opening, new Promise((done, fail) => setTimeout(fail, ms, new Error('The database does not open')))]),
    // Safari ends the process that holds the databases, mostly while the app is away. Then the page gets no other
    // connection, but an empty frame does, each time a new one.
    openAgain: (name, mayCreate) => Kept.within(2000, Kept.openDatabase(name, indexedDB, mayCreate)).catch(error => {
      if (error.name === 'AbortError') throw error;  // somebody has deleted it in the browser, and it stays so
      if (Kept.frame) Kept.frame.remove();
      Kept.frame = Object.assign(document.createElement('iframe'), {hidden: true});
      document.body.append(Kept.frame);
      return Kept.openDatabase(name, Kept.frame.contentWindow.indexedDB);
    }),
    letGo: () => { Kept.keep = Kept.clear = () => {}; },  // nothing more is stored, nor deleted

    // Or the browser may clear it when the disk is short. Firefox asks the user with a card that covers part of the app.
    askToStay: async () => {
      const storage = navigator.storage, isFirstTime = !Kept.hasAsked;
      Kept.hasAsked = true;
      if (isFirstTime && Kept.database && storage && storage.persist && !(await storage.persisted()))
        await storage.persist();
    },

    pathOf: node => (node === Kept.root ? '' : Kept.pathOf(node.parent) + '/' + node.name),
    noteAll: (node, note) => {
      if (FS.isDir(node.mode)) Object.values(node.contents).forEach(inner => Kept.noteAll(inner, note));
      else note(node);
    },

    // emscripten's files in memory, with a note of each change.
    type: {
      mount: place => Kept.watch(MEMFS.mount(place)),  // a newer linker breaks `mount: mount => …`
    },
    watch: node => {
      const plain = node.node_ops, stream = node.stream_ops;
      if (FS.isFile(node.mode)) {
        node.node_ops = Object.assign({}, plain, {
          setattr: (file, facts) => {
            plain.setattr(file, facts);
            if (facts.size !== undefined) Kept.changed.add(file);
          },
        });
        node.stream_ops = Object.assign({}, stream, {
          write: (open, buffer, offset, length, position) => {
            if (open.node.parent.contents[open.node.name] === open.node) Kept.changed.add(open.node);
            return stream.write(open, buffer, offset, length, position, false);
          },
        });
      }
      if (!FS.isDir(node.mode)) return node;
      node.node_ops = Object.assign({}, plain, {
        mknod: (parent, name, mode, device) => {
          const made = Kept.watch(plain.mknod(parent, name, mode, device));
          if (FS.isFile(mode)) Kept.changed.add(made);
          return made;
        },
        rename: (moved, folder, name) => {
          const replaced = folder.contents[name], left = [];
          Kept.noteAll(moved, file => left.push(Kept.pathOf(file)));
          plain.rename(moved, folder, name);  // refuses to replace a folder that has files
          left.forEach(path => Kept.removed.add(path));
          if (replaced && replaced !== moved) {
            Kept.changed.delete(replaced);
            FS.destroyNode(replaced);  // emscripten would find it again once the new one is deleted
          }
          Kept.noteAll(moved, file => Kept.changed.add(file));
        },
        unlink: (parent, name) => {
          const file = parent.contents[name];
          Kept.changed.delete(file);
          Kept.removed.add(Kept.pathOf(file));
          plain.unlink(parent, name);
        },
      });
      return node;
    },
  },

  KeepChanges__deps: ['$Kept', '$Page'],
  KeepChanges: function() {
    Kept.keep();
  },
  DeviceHasNoRoom__deps: ['$Kept'],
  DeviceHasNoRoom: function() {
    return Kept.isFull;
  },
  AskToStay__deps: ['$Kept'],
  AskToStay: function() {
    Kept.askToStay().catch(() => {});
  },
});
