// What the app is told about its services, and its key.

// The key of the stored names is made here and stays here, beside the files that it opens: other storage may be lost
// without them, or be written seconds later. Older versions kept it there.
export const readKeyPair = FS => {
  const file = '/home/kept/key-pair.json', digits = count =>
    Array.from(crypto.getRandomValues(new Uint8Array(count)), byte => byte.toString(16).padStart(2, '0')).join('');
  if (FS.analyzePath(file).exists) return JSON.parse(FS.readFile(file, {encoding: 'utf8'}));
  const made = localStorage.getItem('key pair') ||
    JSON.stringify({encryptionKey: digits(16), encryptionIV: digits(8)});
  try {
    FS.mkdirTree('/home/kept');  // the small flavours have none yet
    FS.writeFile(file, made);
  } catch (error) {
    console.warn('The key of stored names is not kept:', error);  // as nothing is, which the app says
  }
  return JSON.parse(made);
};

// What else is there counts as nothing: some hosts send their first page for a missing file.
const readObject = text => {
  try {
    const read = JSON.parse(text);
    return read instanceof Object && !Array.isArray(read) ? read : null;
  } catch {
    return null;
  }
};

// A site with real services names their hosts in a file. It holds no key. Without a network, or when that is slow, the
// last one counts. Other sites have no accounts; on this machine, the local services do.
export const readHosts = async (hasLocalServices, program) => {
  const name = 'hosts', {isKept} = self;
  const isFirstStart = !localStorage.getItem(name) && !isKept;
  const latest = fetch('../deployment.json', {cache: 'no-cache'}).then(async reply => {
    const text = reply.status === 404 ? '{}' : await reply.text();
    if ((reply.ok || reply.status === 404) && readObject(text)) localStorage.setItem(name, text);
  }).catch(() => {});
  const patience = async () => {
    if (!isKept) await program;  // the two share the network, and it is the larger one
    await new Promise(done => setTimeout(done, isFirstStart ? 4000 : 500));
  };
  await Promise.race([latest, patience()]);
  const hosts = readObject(localStorage.getItem(name)) || {};
  const hasAccounts = hasLocalServices || 'production' in hosts || 'usProduction' in hosts;
  return {...speechBesidePage(), hasAccounts, ...hosts,
    embeddingPages: [...(hosts.embeddingPages || []), ...ownPageAround()]};
};

// The site's own first page may direct the app in its frame. It could reach into it anyway; pages of others can't even
// be asked for their address.
const ownPageAround = () => {
  try {
    return parent !== window && parent.location.origin === location.origin && isSecureContext ? [location.origin] : [];
  } catch {
    return [];
  }
};

// The app asks such hosts by https only.
const speechBesidePage = () => {
  const speech = new URL('../speech', location).href;
  const buckets = {speechBucket: speech, spellingSpeechBucket: speech, conceptSpeechBucket: speech};
  return location.protocol === 'https:' ? buckets : {};
};

// Where the browser lets pages keep nothing, these throw. The app says by itself that it can't save.
export const replaceForbiddenStorage = () => {
  try {
    localStorage.getItem('');
  } catch {
    const kept = new Map();
    const storage = {getItem: name => kept.get(name) ?? null, setItem: (name, text) => kept.set(name, text),
      removeItem: name => kept.delete(name)};
    Object.defineProperty(window, 'localStorage', {value: storage});
    Object.defineProperty(navigator, 'locks', {value: undefined});
  }
};
