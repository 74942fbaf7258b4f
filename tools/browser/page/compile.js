// Unpacks and compiles the program in a worker, because the page's own thread is busy. The page starts this worker
// first, and sends it the packed program in pieces, followed by null: see files.js.
const {readable, writable} = new DecompressionStream('gzip');
const packed = writable.getWriter();
onmessage = ({data}) => (data ? packed.write(data) : packed.close()).catch(() => {});  // compiling reports the error
WebAssembly.compileStreaming(new Response(readable, {headers: {'Content-Type': 'application/wasm'}}))
  .then(program => postMessage(program)).catch(error => postMessage(String(error)));
postMessage('ready');
