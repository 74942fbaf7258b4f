#include "engine/storage/Encryption.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace {

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

// Encrypts or decrypts, as the steps are the same. Returns nullopt if the padding is wrong, which only happens when
// decrypting.
std::optional<std::string> RunCipher(std::string_view input, std::string_view key, std::string_view vector,
                                     bool encrypt) {
  if (key.size() != 32 || vector.size() != 16) {
    throw std::invalid_argument("The encryption key must have 32 bytes and its initialisation vector 16");
  }
  CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string output(input.size() + 16, '\0');
  int length = 0, rest = 0;
  bool done = EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, Raw(key), Raw(vector), encrypt) &&
              EVP_CipherUpdate(context.get(), Raw(output), &length, Raw(input), static_cast<int>(input.size())) &&
              EVP_CipherFinal_ex(context.get(), Raw(output) + length, &rest);
  if (!done) return std::nullopt;
  output.resize(length + rest);
  return output;
}

}  // namespace

namespace Encryption {

std::string Encrypt(std::string_view plain, std::string_view key, std::string_view iv) {
  return RunCipher(plain, key, iv, true).value();
}

std::optional<std::string> Decrypt(std::string_view cipher, std::string_view key, std::string_view iv) {
  return RunCipher(cipher, key, iv, false);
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
  size_t letters = std::min(text.find_first_not_of(alphabet), text.size());
  size_t padding = text.size() - letters;
  bool wellFormed = text.size() % 4 == 0 && padding <= 2 && text.substr(letters) == std::string_view("==", padding);
  if (!wellFormed) return std::nullopt;

  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Raw(bytes), Raw(text), static_cast<int>(text.size())) < 0) return std::nullopt;
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string RandomBytes(int count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(Raw(bytes), count) != 1) throw std::runtime_error("No secure random source");
  return bytes;
}

}  // namespace Encryption
