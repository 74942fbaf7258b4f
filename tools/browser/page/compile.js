// Unpacks and compiles the program beside the page's own thread, which has enough to do. The page starts this worker
// before anything else, and hands it the packed program in pieces, then null: see files.js.
const {readable, writable} = new DecompressionStream('gzip'), packed = writable.getWriter();
onmessage = ({data}) => (data ? packed.write(data) : packed.close()).catch(() => {});  // what follows fails, too
WebAssembly.compileStreaming(new Response(readable, {headers: {'Content-Type': 'application/wasm'}}))
  .then(program => postMessage(program)).catch(error => postMessage(String(error)));
postMessage('ready');
