// Starts one of the four apps: the one that this page's folder is named after. The program's own scripts, with all that
// they ask of `Module`, are in src/engine/browser.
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
const isThisMachine = location.hostname === '127.0.0.1';  // where the local services answer beside the page

const {link, words} = readAddress(isThisMachine);
const isFlavour = ['--try', '--preview'].includes(words[0]);

// The browser refuses a script of another version. Then it may have kept that one.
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
    // The small flavours keep nothing, and so run beside the open app.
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
    postRun: [() => showApp(window.Module._AppListens, () => {
      noteThatAppIsShown();
      window.Module.fetchRest?.();
      if (!isThisMachine) keepSite();
      if (!words.length) tellOfHomeScreen();  // a visitor who tries some questions has nothing to lose
    })],
    // The program has said why, and ended before its first picture.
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
  // A page around the app may hand it lessons of any product.
  files = giveFiles(window.Module, words[0] === '--preview' ? products : [product]);
  hosts = readHosts(isThisMachine, files);
  await Promise.all([files, hosts, loadProgram()]);
};

const cannotStart = error => {
  if (!isShown()) return;
  console.error(error);
  say(texts.pageCannotStart, texts.pageTryAgain);
};

// Fingers play, and do nothing else. Two on a touchpad are a wheel with a key.
const prevent = event => event.preventDefault();
for (const kind of ['contextmenu', 'gesturestart', 'dragstart']) addEventListener(kind, prevent);
addEventListener('wheel', event => event.ctrlKey && prevent(event), {passive: false});

// The program looks at its canvas when the window changes. Safe areas change it alone.
new ResizeObserver(() => dispatchEvent(new Event('resize'))).observe(document.getElementById('canvas'));

addEventListener('error', event => cannotStart(event.error));
start().catch(cannotStart);
