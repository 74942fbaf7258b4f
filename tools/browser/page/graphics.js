// If a tablet runs out of memory, it takes the graphics away, mostly while the page is in the background, and the
// program can't draw any more. All finished work is stored, so the page reloads itself as soon as it's visible.
import {coverApp} from './cover.js';

// If the graphics are lost again within this many milliseconds of the app appearing, the page stops reloading, because
// it might otherwise go on for ever: see check.js.
const longEnough = 20000;
let shownAt = Infinity;
// If the page was in the background, a loss never counts as an early one, because it may have been reported late.
document.addEventListener('visibilitychange', () => { shownAt = -Infinity; });

export const noteThatAppIsShown = () => {
  shownAt = Date.now();
};

// Reloads the page, which reads the number of losses in a row from the browser's history entry: see check.js.
const loadAnew = async losses => {
  if (document.hidden) return;
  await window.Kept?.connecting;  // the database may be lost, too, and then needs all files again: see storage.js
  history.replaceState({...history.state, losses}, '');
  location.reload();
};

document.getElementById('canvas').addEventListener('webglcontextlost', () => {
  const isSoon = Date.now() - shownAt < longEnough;
  const losses = isSoon ? window.losses + 1 : 1;
  coverApp();  // its buttons are invisible, but would still take answers
  document.addEventListener('visibilitychange', () => loadAnew(losses));
  loadAnew(losses);
});
