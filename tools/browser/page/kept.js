// A worker that reads the files that the service worker has stored on the device: see index.html.
const uses = {
  compile: program => WebAssembly.compileStreaming(program),
  unpack: packed => uses.read(new Response(packed.body.pipeThrough(new DecompressionStream('gzip')))),
  read: async packed => new Uint8Array(await packed.arrayBuffer()),
};
const read = async (file, use) => {
  const packed = await (await caches.open('files')).match(new URL(file, location));
  return packed && uses[use](packed);
};
onmessage = async ({data: {file, use}}) => {
  const content = await read(file, use).catch(error => console.warn(file, error));
  postMessage({file, content}, content instanceof Uint8Array ? [content.buffer] : []);
};
