#include "services/Secrets.h"

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <stdexcept>
#include <vector>

#include "engine/storage/Encryption.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

namespace Services {

std::string RandomHex(int bytes) { return Encryption::Hex(Encryption::RandomBytes(bytes)); }

bool IsDigits(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }

bool IsGoodPassword(const std::string& password) {
  static const Pattern good("^(?=.*\\p{Lu})(?=.*\\p{Nd}).{8,}$");
  return good.IsFoundIn(password);
}

std::string DigestOf(std::string_view text) { return Encryption::Hex(Encryption::Sha256(std::string(text))); }

bool IsSameToken(std::string_view given, std::string_view stored) {
  return !given.empty() && given.size() == stored.size() &&
         CRYPTO_memcmp(given.data(), stored.data(), given.size()) == 0;
}

static std::string Scrypt(const std::string& secret, int cost, const std::string& salt) {
  constexpr uint64_t blockSize = 8, lanes = 1, maxMemory = 256 << 20;
  constexpr int minCost = 1, maxCost = 17;
  constexpr const char* error = "a hash could not be calculated";
  if (cost < minCost || cost > maxCost) throw std::runtime_error(error);

  std::string hash(32, '\0');
  const auto* saltBytes = reinterpret_cast<const unsigned char*>(salt.data());
  auto* hashBytes = reinterpret_cast<unsigned char*>(hash.data());
  const uint64_t rounds = uint64_t(1) << cost;
  // Needs about 128 * rounds * blockSize bytes of memory.
  const int succeeded = EVP_PBE_scrypt(secret.data(), secret.size(), saltBytes, salt.size(), rounds, blockSize, lanes,
                                       maxMemory, hashBytes, hash.size());
  if (succeeded != 1) throw std::runtime_error(error);
  return fmt::format("scrypt${}${}${}", cost, salt, Encryption::Hex(hash));
}

std::string HashSecret(const std::string& secret, int cost) {
  return secret.empty() ? "" : Scrypt(secret, cost, RandomHex(16));
}

static bool SecretMatches(const std::string& secret, const std::string& hash) {
  const std::vector<std::string> parts = Chars::Split(hash, "$");  // "scrypt", cost, salt and hash
  if (parts.size() != 4) return false;
  const int cost = std::atoi(parts[1].c_str());
  const std::string& salt = parts[2];
  return IsSameToken(Scrypt(secret, cost, salt), hash);
}

std::string Secrets::Hash(const std::string& secret) {
  const auto known = hashes.find(secret);
  if (known != hashes.end()) return known->second;
  throw NotReady{[=, this] { hashes[secret] = HashSecret(secret, cost); }};
}

bool Secrets::Matches(const std::string& secret, const std::string& hash) {
  if (secret.empty() || hash.empty()) return false;
  const auto known = matches.find({secret, hash});
  if (known != matches.end()) return known->second;
  throw NotReady{[=, this] { matches[{secret, hash}] = SecretMatches(secret, hash); }};
}

}  // namespace Services
