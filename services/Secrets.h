// Handles passwords, PINs and tokens. Passwords and PINs are stored as "scrypt$COST$SALT$HASH".
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Services {

// Returns random bytes as hexadecimal digits, two for each byte. They are random enough for secrets.
std::string RandomHex(int bytes);

bool IsDigits(std::string_view text);
inline bool IsPin(std::string_view text) { return text.size() == 4 && IsDigits(text); }
// Checks a parent's password by the rules of the app's sign-up: 8 or more characters, with a capital and a number.
bool IsGoodPassword(const std::string& password);

// Returns a hash for texts that nobody can guess, such as tokens. It's fast, so don't use it for passwords.
std::string DigestOf(std::string_view text);

// Empty tokens never match.
bool IsSameToken(std::string_view given, std::string_view stored);

// Slow by design. An empty secret gives an empty hash, which nothing matches.
std::string HashSecret(const std::string& secret, int cost);

// Caches the hashes of one call. If a hash isn't known yet, these functions throw NotReady.
class Secrets {
 public:
  // Whoever catches this releases the database, so that other calls needn't wait for it. Then they call `work`, which
  // works out the hash and caches it, and run the operation again from its start.
  struct NotReady {
    std::function<void()> work;
  };

  explicit Secrets(int cost) : cost(cost) {}

  std::string Hash(const std::string& secret);
  bool Matches(const std::string& secret, const std::string& hash);

 private:
  int cost;
  std::map<std::string, std::string> hashes;
  std::map<std::pair<std::string, std::string>, bool> matches;
};

}  // namespace Services
