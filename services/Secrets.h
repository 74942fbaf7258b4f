// Passwords, PINs and tokens. A password or PIN is kept as "scrypt$COST$SALT$HASH".
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Services {

// Two hexadecimal digits for each byte, fit for secrets.
std::string RandomDigits(int bytes);

bool IsDigits(std::string_view text);
inline bool IsPin(std::string_view text) { return text.size() == 4 && IsDigits(text); }
// For a parent, as the app's sign-up takes it: 8 or more characters, a capital and a number.
bool IsGoodPassword(const std::string& password);

// What is kept of a text that nobody can guess, such as one with a token in it. Quick, so not for passwords.
std::string DigestOf(std::string_view text);

// An empty one never matches.
bool IsSameToken(std::string_view given, std::string_view stored);

// Slow by design. An empty secret gives an empty hash, which nothing matches.
std::string HashSecret(const std::string& secret, int cost);

// The hashes of one call. Nobody may wait for the database while one is worked out, so asking for a new one throws
// NotReady: the caller lets go of the database, does the work, and runs the operation again.
class Secrets {
 public:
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
