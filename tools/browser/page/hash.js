// Returns true if a file's content has this hash, which comes from its address or from the service worker's list.
self.hasHash = async (bytes, hash) => {
  if (!self.crypto.subtle) return true;  // over http, browsers don't calculate hashes
  const digest = new Uint8Array(await self.crypto.subtle.digest('SHA-256', bytes)).subarray(0, hash.length / 2);
  return Array.from(digest, byte => byte.toString(16).padStart(2, '0')).join('') === hash;
};
