// Encryption, hashes and their text formats. Binary data is kept in a std::string.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Encryption {

// These use AES-256 in CBC mode with PKCS#7 padding. The key must have 32 bytes, and the initialisation vector 16.
// Other lengths are a configuration mistake and throw std::invalid_argument.
std::string Encrypt(std::string_view plain, std::string_view key, std::string_view iv);
std::optional<std::string> Decrypt(std::string_view cipher, std::string_view key, std::string_view iv);

// Returns the digest as 32 bytes. For text, use Hex(Sha256(text)) or Base64(Sha256(text)).
std::string Sha256(std::string_view bytes);

// Returns two lower-case digits for each byte.
std::string Hex(std::string_view bytes);

// Uses the standard alphabet, with padding and without line breaks. FromBase64 returns nullopt for anything else.
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// Returns cryptographically secure random bytes.
std::string RandomBytes(int count);

}  // namespace Encryption
