// Sends web requests with the browser's `fetch`. Every request ends, because the limits in WebRequest.h apply.
mergeInto(LibraryManager.library, {
  StartTransfer__deps: ['malloc', 'free'],
  StartTransfer: function(id, address, headers, body, length, connectLimit, stallLimit, timeLimit, sizeLimit) {
    const words = UTF8ToString(headers).split('\n'), fields = {};
    for (let i = 0; i + 1 < words.length; i += 2) fields[words[i]] = words[i + 1];
    const stop = new AbortController(), turn = 0.25;
    let received = 0, passed = 0, silence = 0, answered = false, fault = '';
    const abort = why => { fault = why; stop.abort(); };
    // Count the seconds here, rather than use the clock, because a frozen page can't receive a reply.
    const clock = setInterval(() => {
      passed += turn;
      silence += turn;
      const patience = answered ? stallLimit : Math.max(connectLimit, stallLimit);
      if (silence > patience || passed > timeLimit + received / 4096) abort('Timeout was reached');
    }, 1000 * turn);

    const end = (status, parts, error) => {
      clearInterval(clock);
      const place = _malloc(received + 1), text = stringToNewUTF8(error);
      let at = place;
      for (const part of parts) {
        HEAPU8.set(part, at);
        at += part.length;
      }
      _OnTransferEnded(id, status, place, at - place, text);
      _free(text);
    };
    const receive = async () => {
      const reply = await fetch(UTF8ToString(address), {
        method: length < 0 ? 'GET' : 'POST',
        headers: fields,
        body: length < 0 ? undefined : HEAPU8.slice(body, body + length),
        signal: stop.signal,
        credentials: 'omit',
        cache: 'no-cache',  // a changed speech clip keeps its name, and few hosts set expiry times
      });
      answered = true;
      const parts = [], reader = reply.body.getReader();
      for (let part = await reader.read(); !part.done; part = await reader.read()) {
        silence = 0;
        received += part.value.length;
        if (received > sizeLimit) {
          abort('The answer is too large');
          throw fault;
        }
        parts.push(part.value);
      }
      return [reply.status, parts];
    };
    receive().then(([status, parts]) => end(status, parts, ''), error => {
      received = 0;
      end(0, [], fault || String(error));
    });
  },
});
