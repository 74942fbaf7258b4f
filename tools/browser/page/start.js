// Starts one of the four apps: the one that this page's folder is named after. The program's own scripts, with all that
// they ask of `Module`, are in src/engine/browser.
import {giveFiles} from './files.js';

const products = ['maths', 'english', 'tables', 'spell'];
const product = location.pathname.split('/').findLast(part => products.includes(part));
const isThisMachine = location.hostname === '127.0.0.1';  // where the local services answer beside the page

const say = text => { document.getElementById('message').textContent = text; };

// The key of the stored names is made here and stays here. All four apps share it.
const keyPair = () => {
  const name = 'key pair', digits = count =>
    Array.from(crypto.getRandomValues(new Uint8Array(count)), byte => byte.toString(16).padStart(2, '0')).join('');
  const kept = localStorage.getItem(name) || JSON.stringify({encryptionKey: digits(16), encryptionIV: digits(8)});
  localStorage.setItem(name, kept);
  return JSON.parse(kept);
};

// A site with real services names their hosts in this file. It holds no key.
const hosts = async () => {
  const reply = await fetch('../deployment.json').catch(() => null);
  return reply && reply.ok ? reply.json() : {};
};

const load = file => new Promise((done, fail) => {
  const script = Object.assign(document.createElement('script'), {src: '../' + file, onload: done, onerror: fail});
  document.head.append(script);
});

const deployment = JSON.stringify({...await hosts(), ...keyPair()});
window.Module = {
  canvas: document.getElementById('canvas'),
  // On this machine, developers can write ?--dev&--scene&Questions
  arguments: ['--product', product, ...(isThisMachine ? location.search.slice(1).split('&').filter(word => word) : [])],
  environment: {
    PROGRAM: '/app/bin/kelvra',
    ICU_DATA: '/app/icu',
    HOME: '/home',
    XDG_DATA_HOME: '/home/kept',
    LOCAL_SERVICES: isThisMachine ? location.origin : '',
  },
  storageName: 'kelvra' + product,
  siblings: Object.fromEntries(products.map(name => ['kelvra' + name, `../${name}/`])),
  files: FS => {
    FS.mkdirTree('/home/.config/kelvra');
    FS.writeFile('/home/.config/kelvra/deployment.json', deployment);
  },
  isOpenAlready: () => say('The app is open in another tab.'),
  locateFile: file => '../' + file,
  print: text => console.log(text),
  printErr: text => console.warn(text),
};
await Promise.all([giveFiles(window.Module, product), load('kelvra.js')]);
