// A tablet that is short of memory takes the graphics away, mostly while somebody looks elsewhere, and the program can't
// draw again. All finished work is stored. So the page loads itself anew as soon as it is looked at.
import {coverApp} from './cover.js';

const longEnough = 20000;  // ms; what is taken away sooner, would be taken away for ever
let shownAt = Infinity;
// Who looks elsewhere for a moment may hear of the loss only afterwards.
document.addEventListener('visibilitychange', () => { shownAt = -Infinity; });

export const noteThatAppIsShown = () => {
  shownAt = Date.now();
};

// How often in a row, the next page reads in its entry of the browser's history: see check.js.
const loadAnew = async losses => {
  if (document.hidden) return;
  await window.Kept?.connecting;  // the database may have gone with them, and then gets all files anew: see storage.js
  history.replaceState({...history.state, losses}, '');
  location.reload();
};

document.getElementById('canvas').addEventListener('webglcontextlost', () => {
  const isSoon = Date.now() - shownAt < longEnough;
  const losses = isSoon ? window.losses + 1 : 1;
  coverApp();  // its buttons can't be seen, and would take answers
  document.addEventListener('visibilitychange', () => loadAnew(losses));
  loadAnew(losses);
});
