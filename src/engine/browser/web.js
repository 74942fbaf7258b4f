// Sends web requests with the browser's `fetch`. Every request ends, because the limits in WebRequest.h apply.
mergeInto(LibraryManager.library, {
  StartTransfer__deps: ['malloc', 'free'],
  StartTransfer: function(id, address, headers, body, length, connectLimit, stallLimit, timeLimit, sizeLimit) {
    const lines = UTF8ToString(headers).split('\n');  // names and values alternate
    const fields = {};
    for (let i = 0; i + 1 < lines.length; i += 2) fields[lines[i]] = lines[i + 1];

    const aborter = new AbortController();
    let receivedBytes = 0;
    let hasReply = false;
    let fault = '';
    const abort = reason => {
      fault = reason;
      aborter.abort();
    };

    // `fetch` doesn't say how much it has sent, so allow for the time that an upload takes on a slow line.
    const uploadSeconds = Math.max(length, 0) / 16384;

    // Count the seconds here, rather than use the clock, because a frozen page can't receive a reply.
    const tick = 0.25;
    let passedSeconds = 0;
    let silentSeconds = 0;
    const timer = setInterval(() => {
      passedSeconds += tick;
      silentSeconds += tick;
      const replyLimit = Math.max(connectLimit, stallLimit) + uploadSeconds;
      const hasStalled = silentSeconds > (hasReply ? stallLimit : replyLimit);
      const isTooSlow = passedSeconds > timeLimit + uploadSeconds + receivedBytes / 4096;
      if (hasStalled || isTooSlow) abort('Timeout was reached');
    }, 1000 * tick);

    const receive = async () => {
      const hasBody = length >= 0;
      const reply = await fetch(UTF8ToString(address), {
        method: hasBody ? 'POST' : 'GET',
        headers: fields,
        body: hasBody ? HEAPU8.slice(body, body + length) : undefined,
        signal: aborter.signal,
        credentials: 'omit',
        cache: 'no-cache',  // a changed speech clip keeps its name, and few hosts set expiry times
      });
      hasReply = true;
      silentSeconds = 0;
      const chunks = [];
      const reader = reply.body.getReader();
      for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
        silentSeconds = 0;
        receivedBytes += chunk.value.length;
        if (receivedBytes > sizeLimit) {
          abort('The answer is too large');
          throw fault;
        }
        chunks.push(chunk.value);
      }
      return [reply.status, chunks];
    };

    const end = (status, chunks, error) => {
      clearInterval(timer);
      const content = _malloc(receivedBytes + 1);
      const errorText = stringToNewUTF8(error);
      let contentEnd = content;
      for (const chunk of chunks) {
        HEAPU8.set(chunk, contentEnd);
        contentEnd += chunk.length;
      }
      _OnTransferEnded(id, status, content, contentEnd - content, errorText);  // frees the content
      _free(errorText);
    };
    receive().then(([status, chunks]) => end(status, chunks, ''), error => {
      receivedBytes = 0;
      end(0, [], fault || String(error));
    });
  },
});
