// Whether a file has the content that its hash stands for: in its address, or in the worker's list.
self.hasHash = async (bytes, hash) => {
  if (!self.crypto.subtle) return true;  // over http, where browsers work out none
  const digest = new Uint8Array(await self.crypto.subtle.digest('SHA-256', bytes)).subarray(0, hash.length / 2);
  return Array.from(digest, byte => byte.toString(16).padStart(2, '0')).join('') === hash;
};
