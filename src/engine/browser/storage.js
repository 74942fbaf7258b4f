// The folder whose files are kept. The program works with files in memory. After each frame, and as soon as the page is
// hidden, its changes are written to the browser's database in one transaction. So they reach the disk straight away,
// and either all of them or none.
mergeInto(LibraryManager.library, {
  $Kept__deps: ['$FS', '$MEMFS'],
  $Kept: {
    // Returns everything in the database of this name.
    read: async name => {
      Kept.storeTimestamps();
      let files;
      const begin = async database => {
        Kept.database = database;
        const stored = await Kept.readAll();
        const isGone = ([path, content]) => content === Kept.gone || path === Kept.trial;
        files = stored.filter(entry => !isGone(entry));
        await Kept.tryOut();
        const gonePaths = stored.filter(isGone).map(([path]) => path);
        Kept.clear([Kept.trial, ...gonePaths]);
      };
      try {
        await Kept.within(10000, Kept.openDatabase(name, indexedDB)).then(begin).catch(error => {
          Kept.noteDiskFull(error);
          if (Kept.database && Kept.isConnected()) throw error;
          // Try again through a new connection. If we have already read the files, but the database is missing now, it
          // has been deleted, so don't create it again.
          return Kept.within(10000, Kept.openAgain(name, () => !files)).then(begin);
        });
        return {files, isFull: false};
      } catch (error) {
        console.error('Nothing can be saved in this browser:', error);
        Kept.noteDiskFull(error);
        if (!files) Kept.database = null;  // so that we don't overwrite what it may contain
        return {files: files || [], isFull: true};
      }
    },
    // Fills the folder with these files.
    open: (folder, {files, isFull}) => {
      Kept.changed = new Set();  // files
      Kept.removed = new Set();  // names
      Kept.stored = new Map(files.map(([path]) => [path, null]));  // by name: null or the transaction that wrote `gone`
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
      if (isFull && Kept.database && !Kept.isConnected()) Kept.connectAgain();
      // Anyone who has freed some space will probably restart the app right away, so try again before the page is left.
      // Later, Safari stores nothing, and Chromium no large files. Tablets may only report that it is hidden or shown.
      addEventListener('beforeunload', Kept.tryAgain);
      document.addEventListener('visibilitychange', Kept.tryAgain);
    },

    openDatabase: (name, factory, mayCreate = () => true, mayBeLost = false) => new Promise((done, fail) => {
      const request = factory.open(name, 1);
      request.onupgradeneeded = () => {
        const {transaction, result: database} = request;
        const isAllowed = mayCreate();
        if (!isAllowed && !mayBeLost) return transaction.abort();
        if (!database) return;  // the connection has just been lost
        const store = database.createObjectStore('files');
        if (!isAllowed) {
          // Only Safari's private windows lose databases, and only they refuse to store blobs. If this window stores
          // one, the user has deleted the database.
          try {
            const trial = store.put(new Blob(), Kept.trial);
            trial.onsuccess = () => transaction.abort();
            trial.onerror = event => event.preventDefault();  // or the database wouldn't be created
          } catch {}  // it may also refuse straight away
        }
        // If the page is left at this point, a half-created database would stay locked for the next launch.
        const undo = () => {
          database.close();
          transaction.abort();
        };
        addEventListener('pagehide', undo);
        transaction.oncomplete = transaction.onabort = () => removeEventListener('pagehide', undo);
      };
      request.onsuccess = () => done(request.result);
      request.onerror = request.onblocked = () => fail(request.error);
    }),

    // Safari freezes pages that are left, and the next launch would wait forever for transactions that are still open
    // there. So commit each one immediately.
    readAll: () => new Promise((done, fail) => {
      const transaction = Kept.database.transaction('files');
      const store = transaction.objectStore('files');
      const paths = store.getAllKeys();
      const contents = store.getAll();
      transaction.commit();
      transaction.onabort = () => fail(transaction.error);
      // With a lot of data, Chromium only delivers the contents once the transaction is complete.
      contents.onsuccess = () => done(paths.result.map((path, i) => [path, contents.result[i]]));
    }),

    // Writes a test file, larger than a day's work, so that a child hears of a full disk before they start.
    tryOut: () => new Promise((done, fail) => {
      const transaction = Kept.database.transaction('files', 'readwrite', {durability: 'relaxed'});
      transaction.objectStore('files').put(new Uint8Array(1 << 20), Kept.trial);
      transaction.commit();
      transaction.onabort = () => fail(transaction.error);
      transaction.oncomplete = done;
    }),
    trial: '/trial',

    // While a page is being left, Safari still carries out `delete`, but not `put`. So we never mix the two: deleted
    // files are first overwritten with this value, which older versions of the app read as an empty file.
    gone: '',
    clear: paths => {
      try {
        const transaction = Kept.database.transaction('files', 'readwrite');
        paths.forEach(path => transaction.objectStore('files').delete(path));
        transaction.commit();
        transaction.onabort = () => Kept.noteDiskFull(transaction.error);
      } catch {}  // the connection is lost, and the next launch will do it
    },

    // If there is no room, the changes stay in memory, together with later ones, and we try again. Someone may free
    // some space while the child continues on this page.
    keep: () => {
      if (!Kept.database || Kept.connecting || Kept.nextTry) return;
      if (!Kept.changed.size && !Kept.removed.size) return;
      const changed = [...Kept.changed];
      const removed = [...Kept.removed];
      Kept.changed.clear();
      Kept.removed.clear();

      let transaction;
      try {
        transaction = Kept.database.transaction('files', 'readwrite', {durability: 'strict'});
        Kept.putAll(transaction, changed, removed);
        transaction.commit();  // otherwise the browser might commit it too late, if the page is just being left
        transaction.onabort = () => Kept.onNotStored(changed, removed, transaction.error);
        transaction.oncomplete = () => Kept.onStored(transaction, removed);
      } catch (error) {
        try {
          transaction.abort();  // otherwise the browser would store half of the changes
        } catch {}  // it never began, or has ended
        Kept.onNotStored(changed, removed, error);
      }
    },
    putAll: (transaction, changed, removed) => {
      const store = transaction.objectStore('files');
      const put = (path, content) => {
        store.put(content, path);
        Kept.stored.set(path, content === Kept.gone ? transaction : null);
      };
      removed.filter(path => Kept.stored.has(path)).forEach(path => put(path, Kept.gone));
      changed.forEach(node => put(Kept.pathOf(node), MEMFS.getFileDataAsTypedArray(node).slice()));
    },
    onStored: (transaction, removed) => {
      Kept.isFull = false;
      // Delete the files that are still gone. Others have been written again, or are part of a later transaction.
      const gone = removed.filter(path => Kept.stored.get(path) === transaction);
      gone.forEach(path => Kept.stored.delete(path));
      if (gone.length) Kept.clear(gone);
    },
    onNotStored: (changed, removed, error) => {
      // By now, files may have been deleted or created again.
      changed.filter(node => node.parent.contents[node.name] === node).forEach(node => Kept.changed.add(node));
      removed.filter(path => !FS.analyzePath(Kept.folder + path).exists).forEach(path => Kept.removed.add(path));
      Kept.noteDiskFull(error);
      if (Kept.isConnected()) Kept.noteFull(error);
      else Kept.connectAgain();
    },
    nextTry: 0,
    isFull: false,
    noteFull: error => {
      Kept.noteDiskFull(error);
      if (!Kept.isFull) console.error('The work could not be saved:', error);
      Kept.isFull = true;
      // Needs a timer, because the program doesn't run while the user is in another page to free some space.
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
    // Changes that were being written may be lost, so write all files. Do it now, because the page may be closing.
    connectAgain: () => {
      if (Kept.connecting) return;
      Kept.removed = new Set(Kept.stored.keys());  // those that still exist are written again afterwards
      Kept.noteAll(Kept.root, file => Kept.changed.add(file));
      Kept.connecting = Kept.within(10000, Kept.openAgain(Kept.database.name, Kept.wasEvicted)).then(async database => {
        if (Kept.missingSince) await Kept.checkTimestamps(database);
        Kept.database = database;
        Kept.missingSince = 0;
        database.onclose = Kept.connectAgain;
        Kept.nextTry = 0;
      }).catch(Kept.noteFull).then(() => {
        Kept.connecting = null;
        Kept.keep();
      });
    },
    // If a write fails because the disk is completely full, Chromium may delete all of the site's databases. The page
    // still has the child's work, so it creates its database again. But if the user has deleted the site's data, the
    // work must stay deleted. To tell the two cases apart, the page stores a timestamp in localStorage and another in
    // sessionStorage. Chromium keeps both when the disk is full. But deleting the site's data clears localStorage, and
    // deleting only the last hour's data clears sessionStorage.
    storeTimestamps: () => {
      const store = storage => storage.getItem('stored since') || storage.setItem('stored since', Date.now());
      try {
        [localStorage, sessionStorage].forEach(store);
        Kept.timestamps = Kept.readTimestamps();
      } catch {}  // this browser doesn't let the page store anything
    },
    readTimestamps: () => [localStorage, sessionStorage].map(storage => storage.getItem('stored since')).join(),
    noteDiskFull: error => {
      const messages = /FILE_ERROR_NO_SPACE|Encountered (full disk|disk full)|Failed to write blobs/;  // Chromium's
      if (messages.test(error)) Kept.wasDiskFull = true;
    },
    // Called when the database is missing. Returns true if Chromium has deleted it because of a full disk. If the user
    // has deleted it, the timestamps may disappear a little later, so this returns false for the first few seconds.
    wasEvicted: () => {
      if (!Kept.wasDiskFull) return false;
      Kept.missingSince = Kept.missingSince || performance.now();
      const areTimestampsFinal = performance.now() - Kept.missingSince > 3000;
      return areTimestampsFinal && Kept.readTimestamps() === Kept.timestamps;
    },
    // Waits a second, and throws if the user deleted the site's data just before this database was created.
    checkTimestamps: async database => {
      await new Promise(done => setTimeout(done, 1000));
      if (Kept.readTimestamps() === Kept.timestamps) return;
      database.close();
      throw new Error("The site's data has been deleted");
    },
    within: (ms, opening) => Promise.race([
      opening, new Promise((done, fail) => setTimeout(fail, ms, new Error('Timed out while opening the database')))]),
    // Safari sometimes ends the process that runs the databases, usually while the app is in the background. Then the
    // page itself can't reconnect, but an empty frame can. Each time the process ends, it has to be a new frame.
    openAgain: (name, mayCreate) => {
      // Chromium may have deleted the database. Then create it from a new frame. If the page itself created it, it
      // would survive when the user deletes the site's data.
      if (Kept.wasDiskFull) Kept.renewFrame();
      return Kept.within(2000, Kept.openDatabase(name, Kept.factory || indexedDB, mayCreate)).catch(error => {
        if (error.name === 'AbortError') throw error;  // the database is missing, and `mayCreate` has returned false
        Kept.renewFrame();
        // In Safari's private windows, the databases are lost when that process ends.
        return Kept.openDatabase(name, Kept.factory, mayCreate, /server lost/.test(error));
      });
    },
    renewFrame: () => {
      if (Kept.frame) Kept.frame.remove();
      Kept.frame = Object.assign(document.createElement('iframe'), {hidden: true});
      document.body.append(Kept.frame);
      Kept.factory = Kept.frame.contentWindow.indexedDB;
    },
    letGo: () => { Kept.keep = Kept.clear = () => {}; },  // stops all writing and deleting

    // Otherwise, browsers may delete our data if the disk is full. Firefox asks the user, and covers part of the app.
    askToStay: async () => {
      const isFirstTime = !Kept.hasAsked;
      Kept.hasAsked = true;
      if (!isFirstTime || !Kept.database) return;
      const storage = navigator.storage;
      const canAsk = storage && storage.persist;
      if (canAsk && !(await storage.persisted())) await storage.persist();
    },

    pathOf: node => (node === Kept.root ? '' : Kept.pathOf(node.parent) + '/' + node.name),
    noteAll: (node, note) => {
      if (FS.isDir(node.mode)) Object.values(node.contents).forEach(inner => Kept.noteAll(inner, note));
      else note(node);
    },

    // Emscripten's files in memory, except that we note each change.
    type: {
      mount: place => Kept.watch(MEMFS.mount(place)),  // newer linkers break `mount: mount => …`
    },
    watch: node => {
      if (FS.isFile(node.mode)) Kept.watchFile(node);
      if (FS.isDir(node.mode)) Kept.watchFolder(node);
      return node;
    },
    watchFile: node => {
      const original = node.node_ops;
      node.node_ops = Object.assign({}, original, {
        setattr: (file, attributes) => {
          original.setattr(file, attributes);
          if (attributes.size !== undefined) Kept.changed.add(file);
        },
      });
      const originalStream = node.stream_ops;
      node.stream_ops = Object.assign({}, originalStream, {
        write: (open, buffer, offset, length, position) => {
          const isDeleted = open.node.parent.contents[open.node.name] !== open.node;
          if (!isDeleted) Kept.changed.add(open.node);
          return originalStream.write(open, buffer, offset, length, position, false);
        },
      });
    },
    watchFolder: node => {
      const original = node.node_ops;
      node.node_ops = Object.assign({}, original, {
        mknod: (parent, name, mode, device) => {
          const created = Kept.watch(original.mknod(parent, name, mode, device));
          if (FS.isFile(mode)) Kept.changed.add(created);
          return created;
        },
        rename: (moved, folder, name) => {
          const replaced = folder.contents[name];
          const oldPaths = [];
          Kept.noteAll(moved, file => oldPaths.push(Kept.pathOf(file)));
          original.rename(moved, folder, name);  // fails if this would replace a folder that has files
          oldPaths.forEach(path => Kept.removed.add(path));
          if (replaced && replaced !== moved) {
            Kept.changed.delete(replaced);
            FS.destroyNode(replaced);  // otherwise Emscripten finds it again once the new one is deleted
          }
          Kept.noteAll(moved, file => Kept.changed.add(file));
        },
        unlink: (parent, name) => {
          const file = parent.contents[name];
          Kept.changed.delete(file);
          Kept.removed.add(Kept.pathOf(file));
          original.unlink(parent, name);
        },
      });
    },
  },

  FlushStorage__deps: ['$Kept', '$Page'],
  FlushStorage: function() {
    Kept.keep();
  },
  BrowserStorageIsFull__deps: ['$Kept'],
  BrowserStorageIsFull: function() {
    return Kept.isFull;
  },
  RequestPersistentBrowserStorage__deps: ['$Kept'],
  RequestPersistentBrowserStorage: function() {
    Kept.askToStay().catch(() => {});
  },
});
