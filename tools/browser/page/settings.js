// Tells the app the addresses of its services, and its encryption key.

// The key for encrypted names is made here, and stored with the files that it decrypts. In other storage, it could be
// lost separately, or be written seconds later. Older versions had it in localStorage.
export const readKeyPair = FS => {
  const file = '/home/kept/key-pair.json';
  if (FS.analyzePath(file).exists) return JSON.parse(FS.readFile(file, {encoding: 'utf8'}));
  const keyPair = localStorage.getItem('key pair') || makeKeyPair();
  try {
    FS.mkdirTree('/home/kept');  // `try` and `preview` don't have this folder yet
    FS.writeFile(file, keyPair);
  } catch (error) {
    console.warn('The key for stored names could not be saved:', error);  // nothing can be stored, and the app says so
  }
  return JSON.parse(keyPair);
};

const makeKeyPair = () => {
  const randomDigits = byteCount => {
    const bytes = crypto.getRandomValues(new Uint8Array(byteCount));
    return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
  };
  return JSON.stringify({encryptionKey: randomDigits(16), encryptionIV: randomDigits(8)});
};

// Returns null if the text isn't a JSON object, because some hosts send their home page for a missing file.
const readObject = text => {
  try {
    const value = JSON.parse(text);
    const isObject = value instanceof Object && !Array.isArray(value);
    return isObject ? value : null;
  } catch {
    return null;
  }
};

// A site with real services has a file that names their hosts, but contains no key. If the network is slow or missing,
// we use the last file that arrived. Other sites have no accounts, except on this machine, where the local services
// have them.
export const readHosts = async (hasLocalServices, program) => {
  const name = 'hosts', {isKept} = self;
  const isFirstStart = !localStorage.getItem(name) && !isKept;
  const latest = fetch('../deployment.json', {cache: 'no-cache'}).then(async reply => {
    const hasNoFile = reply.status === 404;
    const text = hasNoFile ? '{}' : await reply.text();
    if ((reply.ok || hasNoFile) && readObject(text)) localStorage.setItem(name, text);
  }).catch(() => {});
  const patience = async () => {
    if (!isKept) await program;  // the list shares the network with the program, which is much larger
    await new Promise(done => setTimeout(done, isFirstStart ? 4000 : 500));
  };
  await Promise.race([latest, patience()]);
  const hosts = readObject(localStorage.getItem(name)) || {};
  const hasAccounts = hasLocalServices || 'production' in hosts || 'usProduction' in hosts;
  return {...speechBesidePage(), hasAccounts, ...hosts,
    embeddingPages: [...(hosts.embeddingPages || []), ...ownPageAround()]};
};

// Allows the site's own home page to control the app in a frame. It has access to the frame anyway. For other sites'
// pages, reading the address throws an error.
const ownPageAround = () => {
  try {
    const isInOwnPage = parent !== window && parent.location.origin === location.origin;
    return isInOwnPage && isSecureContext ? [location.origin] : [];
  } catch {
    return [];
  }
};

// Returns the addresses of the site's own clips, but only over https, because the app doesn't accept http addresses
// with a path.
const speechBesidePage = () => {
  const speech = new URL('../speech', location).href;
  const buckets = {speechBucket: speech, spellingSpeechBucket: speech, conceptSpeechBucket: speech};
  return location.protocol === 'https:' ? buckets : {};
};

// If the browser doesn't let pages store anything, these throw, so we replace them. The app says that it can't save.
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
