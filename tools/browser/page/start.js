// Starts one of the four apps: the one that this page's folder is named after. The program's own scripts are in
// src/engine/browser, and show what `Module` is for.
import {readAddress} from './address.js';
import {isShown, say, showApp, showProgress} from './cover.js';
import {giveFiles, progress} from './files.js';
import {noteThatAppIsShown} from './graphics.js';
import {tellOfHomeScreen} from './homescreen.js';
import {keepSite} from './offline.js';
import {readHosts, readKeyPair, replaceForbiddenStorage} from './settings.js';
import {offerWebPage} from './webpage.js';

const products = ['maths', 'english', 'tables', 'spell'];
const product = location.pathname.split('/').filter(part => products.includes(part)).pop();
const isThisMachine = location.hostname === '127.0.0.1';  // the local services are at the same address

const {link, words} = readAddress(isThisMachine);
const isFlavour = ['--try', '--preview'].includes(words[0]);

// The browser refuses a script of another version, which may be in its cache. Then we fetch the script again.
const loadProgram = async () => {
  const {href: src, integrity} = document.querySelector('link[as=script]');
  const load = () => new Promise((onload, onerror) =>
    document.head.append(Object.assign(document.createElement('script'), {src, integrity, onload, onerror})));
  await load().catch(() => fetch(src, {cache: 'reload'}).then(load));
};

const start = async () => {
  replaceForbiddenStorage();
  let files, hosts;
  window.Module = {
    canvas: document.getElementById('canvas'),
    trialContext: window.trialContext,
    arguments: ['--product', product, ...words],
    environment: {
      PROGRAM: '/app/bin/kelvra',
      ICU_DATA: '/app/icu',
      HOME: '/home',
      XDG_DATA_HOME: '/home/kept',
      LOCAL_SERVICES: isThisMachine ? location.origin : '',
    },
    // `try` and `preview` store nothing, so they can run while the app is open in another tab.
    storageName: isFlavour ? '' : 'kelvra' + product,
    link,
    siblings: Object.fromEntries(products.map(name => ['kelvra' + name, `../${name}/`])),
    files: async FS => {
      FS.mkdirTree('/home/.config/kelvra');
      FS.writeFile('/home/.config/kelvra/deployment.json', JSON.stringify({...await hosts, ...readKeyPair(FS)}));
      (await files).markOldQuestions(FS, product);
    },
    isOpenAlready: () => say(texts.pageIsOpenAlready, texts.pageTryAgain),
    isCovered: isShown,
    offerWebPage,
    postRun: [() => showApp(window.Module._AppIsInteractive, () => {
      noteThatAppIsShown();
      window.Module.fetchRest?.();
      if (!isThisMachine) keepSite();
      if (!words.length) tellOfHomeScreen();  // a visitor who tries some questions has nothing to lose
    })],
    // Shows a message if the program ends before its first picture. The console has the reason.
    quit: (status, reason) => {
      if (status && isShown()) {
        window.Module.postRun = [];
        if (words[0] === '--preview') say(texts.pageHasNoLesson);
        else cannotStart(reason);
      }
      throw reason;
    },
    print: text => console.log(text),
    printErr: text => console.warn(text),
  };
  showProgress(progress);
  // A page around the app may give it lessons of any product.
  files = giveFiles(window.Module, words[0] === '--preview' ? products : [product]);
  hosts = readHosts(isThisMachine, files);
  await Promise.all([files, hosts, loadProgram()]);
};

const cannotStart = error => {
  if (!isShown()) return;
  console.error(error);
  say(texts.pageCannotStart, texts.pageTryAgain);
};

// Prevents the browser's own gestures, such as zooming. Pinching on a touchpad arrives as a wheel event with Ctrl.
const prevent = event => event.preventDefault();
for (const kind of ['contextmenu', 'gesturestart', 'dragstart']) addEventListener(kind, prevent);
addEventListener('wheel', event => event.ctrlKey && prevent(event), {passive: false});

// The program only checks its canvas when the window is resized, but safe areas can change the canvas alone.
new ResizeObserver(() => dispatchEvent(new Event('resize'))).observe(document.getElementById('canvas'));

addEventListener('error', event => cannotStart(event.error));
start().catch(cannotStart);
