// Starts the app, or says why this browser can't show it. Written so that old browsers can read it.
(function () {
  var program = [0, 97, 115, 109, 1, 0, 0, 0, 1, 4, 1, 96, 0, 0, 3, 2, 1, 0, 10, 8, 1, 6, 0, 6, 64, 25, 11, 11];  // try {} catch {}
  var canRun = false, canDraw = false;
  try {
    canRun = WebAssembly.validate(new Uint8Array(program));
    canDraw = !!document.createElement('canvas').getContext('webgl');
  } catch (error) {}
  if (!canRun || !canDraw) {
    document.getElementById('cover').className = 'says';
    document.getElementById('message').textContent = canRun
      ? 'I can\u2019t draw in this browser. Please ask a grown-up to try another one.'
      : 'This browser is too old for me. Please ask a grown-up to update it.';
    return;
  }
  var start = document.createElement('script');
  start.type = 'module';
  start.src = '../start.js';
  document.body.appendChild(start);
})();
