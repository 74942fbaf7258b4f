#include "engine/storage/Encryption.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace {

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

struct CipherKey {
  std::string_view key, iv;
};

// Encrypts or decrypts, as the steps are the same. Returns nullopt if the padding is wrong, which only happens when
// decrypting.
std::optional<std::string> RunCipher(std::string_view input, CipherKey cipherKey, bool encrypt) {
  constexpr size_t blockSize = 16;
  const auto [key, iv] = cipherKey;
  if (key.size() != 32 || iv.size() != blockSize) {
    throw std::invalid_argument("The encryption key must have 32 bytes and its initialisation vector 16");
  }

  const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string output(input.size() + blockSize, '\0');  // with room for the padding
  int size = 0, lastBlockSize = 0;
  const bool succeeded =
      EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, Raw(key), Raw(iv), encrypt) &&
      EVP_CipherUpdate(context.get(), Raw(output), &size, Raw(input), static_cast<int>(input.size())) &&
      EVP_CipherFinal_ex(context.get(), Raw(output) + size, &lastBlockSize);
  if (!succeeded) return std::nullopt;
  output.resize(size + lastBlockSize);
  return output;
}

}  // namespace

namespace Encryption {

std::string Encrypt(std::string_view plain, std::string_view key, std::string_view iv) {
  return RunCipher(plain, {.key = key, .iv = iv}, /*encrypt=*/true).value();
}

std::optional<std::string> Decrypt(std::string_view cipher, std::string_view key, std::string_view iv) {
  return RunCipher(cipher, {.key = key, .iv = iv}, /*encrypt=*/false);
}

std::string Sha256(std::string_view bytes) {
  std::string digest(32, '\0');
  if (!EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha256(), nullptr)) {
    throw std::runtime_error("SHA-256 is not available");
  }
  return digest;
}

std::string Hex(std::string_view bytes) {
  std::string text;
  for (unsigned char byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

std::string Base64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one more for the terminating null
  text.resize(EVP_EncodeBlock(Raw(text), Raw(bytes), static_cast<int>(bytes.size())));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  constexpr auto alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  const size_t letterCount = std::min(text.find_first_not_of(alphabet), text.size());
  const size_t paddingSize = text.size() - letterCount;
  const bool isPaddingValid = paddingSize <= 2 && text.substr(letterCount) == std::string_view("==", paddingSize);
  if (!isPaddingValid || text.size() % 4 != 0) return std::nullopt;

  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Raw(bytes), Raw(text), static_cast<int>(text.size())) < 0) return std::nullopt;
  bytes.resize(bytes.size() - paddingSize);
  return bytes;
}

std::string RandomBytes(int count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(Raw(bytes), count) != 1) throw std::runtime_error("No secure random source");
  return bytes;
}

}  // namespace Encryption
