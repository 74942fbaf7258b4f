// Ciphers, digests and the texts they are kept in. "Bytes" are kept in a std::string of any content.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Encryption {

// AES-256 in CBC mode with PKCS#7 padding. The key has 32 bytes, the initialisation vector 16;
// other lengths are a mistake in the configuration and throw std::invalid_argument.
std::string Encrypt(std::string_view plain, std::string_view key, std::string_view vector);
std::optional<std::string> Decrypt(std::string_view cipher, std::string_view key, std::string_view vector);

// The 32 bytes of the digest. Hex(Sha256(text)) and Base64(Sha256(text)) are its texts.
std::string Sha256(std::string_view bytes);

// Two lower-case digits a byte.
std::string Hex(std::string_view bytes);

// The standard alphabet with padding and without line breaks. Anything else is not decoded.
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// Bytes that nobody can guess.
std::string RandomBytes(int count);

}  // namespace Encryption
