// Starts the app, or says why this browser can't show it. Only uses old JavaScript, so that old browsers can read it.
(function () {
  // Shows a message instead of the app. With a caption, there's also a button to try again.
  window.say = function (text, caption) {
    var cover = document.getElementById('cover');
    cover.className = 'says';
    document.getElementById('message').textContent = text;
    if (!caption || cover.querySelector('button')) return;
    var button = document.createElement('button');
    button.textContent = caption;
    button.onclick = function () { location.reload(); };
    cover.appendChild(button);
  };

  // Fetches a script again. Some hosts send their home page for a missing script, and browsers then cache that.
  function fetchAnew(script) {
    return fetch(script.href, {cache: 'reload'}).then(function (reply) { return reply.text(); }).catch(function () {});
  }

  // This WebAssembly program only consists of "try {} catch {}". Old browsers don't support exceptions, so they reject
  // it.
  var program = [0, 97, 115, 109, 1, 0, 0, 0, 1, 4, 1, 96, 0, 0, 3, 2, 1, 0, 10, 8, 1, 6, 0, 6, 64, 25, 11, 11];
  var canRun = false, canDraw = false;
  try {
    canRun = WebAssembly.validate(new Uint8Array(program)) && !!window.TransformStream;
    window.trialContext = document.createElement('canvas').getContext('webgl');
    canDraw = !!window.trialContext;
  } catch (error) {}
  if (!canRun) return say(texts.pageBrowserIsTooOld);

  // How many times in a row the device has taken the graphics away: see graphics.js. If that happens again, some
  // browsers don't allow graphics for a while.
  var state = history.state || {};
  window.losses = state.losses || 0;
  if (losses) history.replaceState(Object.assign(state, {losses: 0}), '');
  if (!canDraw || losses > 1) return say(texts.pageCannotDraw, texts.pageTryAgain);
  var start = document.createElement('script');
  start.type = 'module';
  start.src = document.querySelector('link[rel=modulepreload]').href;
  start.onerror = function () {
    clearInterval(patience);
    say(texts.pageCannotStart, texts.pageTryAgain);
    document.querySelector('#cover button').onclick = function () {
      Promise.all([].map.call(document.querySelectorAll('link[rel=modulepreload]'), fetchAnew))
        .then(function () { location.reload(); });
    };
  };
  // Gives up if no file has arrived for a minute. The first one may take longer, because the connection may be busy.
  // Later, files.js checks this.
  var lastCount;
  var patience = setInterval(function () {
    var count = performance.getEntriesByType('resource').length;
    if (count === lastCount) start.onerror();
    lastCount = count;
  }, 60000);
  start.onload = function () { clearInterval(patience); };
  document.body.appendChild(start);
})();
