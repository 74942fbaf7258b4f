// The request that an operation answers, and the database it works with. The operation returns its reply's data. If it
// throws, nothing that it has written is stored.
#pragma once

#include <array>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/storage/Files.h"
#include "engine/values/Json.h"
#include "services/Secrets.h"
#include "services/Service.h"

namespace Services {

// Gives status 400. The message names the member, but never its value.
struct BadInput : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// Gives status 200, with `error` set to true and this message.
struct Refusal : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Product {
  int id;
  const char* section;             // in the state document
  const char* database;            // its packaged questions
  std::string_view streakSubject;  // two products share the streak of a subject
};
inline constexpr std::array<Product, 4> products = {{{1, "maths", "questionsMaths.db", "Maths"},
                                                     {2, "english", "questionsEnglish.db", "English"},
                                                     {3, "tables", "questionsTables.db", "Maths"},
                                                     {4, "spell", "questionsSpell.db", "English"}}};

// Looks something up in the product's packaged questions. Returns nothing if they are missing.
template <class Row, class... Values>
std::vector<Row> Packaged(const Options& options, const Product& product, const std::string& sql,
                          const Values&... values) {
  const auto file = options.content / "databases" / product.database;
  if (!Files::Exists(file)) return {};
  return Database(file, Database::Mode::ReadOnly).Query<Row>(sql, values...);
}

// Returns 0 if the text isn't a whole number.
int32_t NumberOrZero(std::string_view text);

// Reads the members of a request. Throws BadInput if one is missing or has the wrong type.
class Members {
 public:
  static Members Parse(std::string_view text, const std::string& name = "the body");

  int32_t Whole(const char* name) const;
  bool Flag(const char* name) const;
  std::string Text(const char* name) const;
  std::optional<int32_t> WholeOrNull(const char* name) const;
  std::optional<std::string> TextOrNull(const char* name) const;
  Members Object(const char* name) const;
  const Product& ProductFromId() const;

  Json json;

 private:
  Json MemberOfKind(const char* name, Json::Kind kind) const;
  bool IsNull(const char* name) const { return json.Has(name) && json[name].IsNull(); }
};

struct Call : Members {
  Database& store;
  Secrets& secrets;
  const Options& options;
  int64_t unixSeconds;
  DateTime now;

  Account caller;       // checked before the operation runs; empty if anybody may call the operation
  std::string message;  // for a reply without an error
  std::string refusal;  // like a Refusal, but keeps what was written
};

}  // namespace Services
