// Starts the app, or says why this browser can't show it. Written so that old browsers can read it.
(function () {
  // A program of "try {} catch {}"
  var program = [0, 97, 115, 109, 1, 0, 0, 0, 1, 4, 1, 96, 0, 0, 3, 2, 1, 0, 10, 8, 1, 6, 0, 6, 64, 25, 11, 11];
  var canRun = false, canDraw = false;
  try {
    canRun = WebAssembly.validate(new Uint8Array(program));
    window.trialContext = document.createElement('canvas').getContext('webgl');
    canDraw = !!window.trialContext;
  } catch (error) {}
  function say(text) {
    document.getElementById('cover').className = 'says';
    document.getElementById('message').textContent = text;
  }
  if (!canRun) return say(texts.pageBrowserIsTooOld);
  if (!canDraw) return say(texts.pageCannotDraw);
  var start = document.createElement('script');
  start.type = 'module';
  start.src = document.querySelector('link[rel=modulepreload]').href;
  start.onerror = function () { say(texts.pageCannotStart); };
  document.body.appendChild(start);
})();
