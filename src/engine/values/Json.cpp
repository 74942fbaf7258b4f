#include "engine/values/Json.h"

#include <jansson.h>

#include <charconv>
#include <cmath>

#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Numbers.h"

namespace {

// Adds ".0" if the number would look like an integer.
std::string JsonFraction(double value) {
  std::string text = ToShortestString(value);
  if (text.find_first_of(".e") == std::string::npos) text += ".0";
  return text;
}

class JsonWriter {
 public:
  JsonWriter(bool indented) : indented(indented) {}

  void Value(const json_t* value) {
    switch (value ? json_typeof(value) : JSON_NULL) {
      case JSON_NULL: out += "null"; break;
      case JSON_TRUE: out += "true"; break;
      case JSON_FALSE: out += "false"; break;
      case JSON_INTEGER: out += std::to_string(json_integer_value(value)); break;
      case JSON_REAL: out += JsonFraction(json_real_value(value)); break;
      case JSON_STRING: Text({json_string_value(value), json_string_length(value)}); break;
      case JSON_ARRAY: List(value); break;
      case JSON_OBJECT: Object(const_cast<json_t*>(value)); break;
    }
  }
  std::string out;

 private:
  void List(const json_t* list) {
    out += '[';
    ++depth;
    for (size_t i = 0; i < json_array_size(list); ++i) {
      NextEntry(i == 0);
      Value(json_array_get(list, i));
    }
    End(json_array_size(list) == 0, ']');
  }

  void Object(json_t* object) {
    out += '{';
    ++depth;
    void* first = json_object_iter(object);
    for (void* i = first; i; i = json_object_iter_next(object, i)) {
      NextEntry(i == first);
      Text({json_object_iter_key(i), json_object_iter_key_len(i)});
      out += indented ? ": " : ":";
      Value(json_object_iter_value(i));
    }
    End(!first, '}');
  }

  void NextEntry(bool first) {
    if (!first) out += ',';
    NewLine();
  }
  void End(bool empty, char bracket) {
    --depth;
    if (!empty) NewLine();
    out += bracket;
  }
  void NewLine() {
    if (indented) out.append(1, '\n').append(depth * 2, ' ');
  }

  void Text(std::string_view text) {
    out += '"';
    for (char c : text) {
      switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
          if (uint8_t(c) < 0x20) {
            out += fmt::format("\\u{:04x}", int(c));
          } else {
            out += c;
          }
      }
    }
    out += '"';
  }

  bool indented;
  size_t depth = 0;
};

// Inserts U+FFFD in place of anything that would make the library reject the whole document: invalid UTF-8, half an
// emoji (a lone surrogate), and null characters in the names of members.
class JsonRepair {
 public:
  explicit JsonRepair(std::string_view broken) : text(ReplaceInvalidUtf8(broken)) {}

  std::string Run() {
    for (size_t i = 0; i < text.size(); ++i) {
      if (text[i] == '"') i = RepairString(i + 1);
    }
    return std::move(text);
  }

 private:
  static constexpr size_t escapeSize = 6;  // of \uXXXX

  // Repairs the string that begins at `i`, and returns the position of its closing quote.
  size_t RepairString(size_t i) {
    std::vector<size_t> nullCharacters;  // allowed in values, but not in the names of members
    while (i < text.size() && text[i] != '"') {
      const bool isNullCharacter = ReadEscape(i) == 0;
      if (isNullCharacter) nullCharacters.push_back(i);
      i = RepairCharacter(i);
    }

    const size_t next = text.find_first_not_of(" \t\r\n", i + 1);
    const bool isMemberName = next != std::string::npos && text[next] == ':';
    if (isMemberName) {
      for (size_t position : nullCharacters) ReplaceEscape(position);
    }
    return i;
  }

  // Replaces the character at `i` if it's half an emoji. Returns the position of the next character.
  size_t RepairCharacter(size_t i) {
    const std::optional<int> unit = ReadEscape(i);
    if (!unit) return i + (text[i] == '\\' ? 2 : 1);  // so that \" doesn't count as the closing quote

    const std::optional<int> nextUnit = ReadEscape(i + escapeSize);
    const bool isPair = IsHighSurrogate(*unit) && nextUnit && IsLowSurrogate(*nextUnit);
    if (isPair) return i + 2 * escapeSize;
    const bool isHalfEmoji = IsHighSurrogate(*unit) || IsLowSurrogate(*unit);
    if (isHalfEmoji) ReplaceEscape(i);
    return i + escapeSize;
  }

  // Returns the UTF-16 code unit that is written as \uXXXX at this position, if there is one.
  std::optional<int> ReadEscape(size_t i) const {
    if (i + escapeSize > text.size() || text[i] != '\\' || text[i + 1] != 'u') return {};
    int unit = 0;
    const char* escapeEnd = &text[i] + escapeSize;
    const auto [end, error] = std::from_chars(&text[i + 2], escapeEnd, unit, 16);
    const bool isValid = end == escapeEnd && unit >= 0;
    return isValid ? std::optional(unit) : std::nullopt;
  }
  void ReplaceEscape(size_t i) { text.replace(i, escapeSize, "\\ufffd"); }
  static bool IsHighSurrogate(int unit) { return unit >= 0xD800 && unit < 0xDC00; }
  static bool IsLowSurrogate(int unit) { return unit >= 0xDC00 && unit < 0xE000; }

  std::string text;
};

// We don't use the library's own message, because it quotes the document, which may contain a child's data.
const char* JsonErrorText(const json_error_t& error) {
  switch (json_error_code(&error)) {
    case json_error_premature_end_of_input: return "ends too early";
    case json_error_end_of_input_expected: return "continues after its end";
    case json_error_numeric_overflow: return "contains a number that is too large";
    case json_error_stack_overflow: return "is nested too deeply";
    default: return "has a syntax error";
  }
}

// The library doesn't accept null, which is what an empty string_view may point to.
const char* DataOrEmpty(std::string_view text) { return text.data() ? text.data() : ""; }

json_t* LoadJson(std::string_view text, json_error_t& error) {
  return json_loadb(text.data(), text.size(), JSON_DECODE_ANY | JSON_ALLOW_NUL, &error);
}

}  // namespace

Json Json::Parse(std::string_view text) {
  json_error_t error;
  json_t* value = LoadJson(text, error);
  if (!value) value = LoadJson(JsonRepair(text).Run(), error);
  if (!value) {
    throw JsonSyntaxError(fmt::format("JSON {}: line {}, column {}", JsonErrorText(error), error.line, error.column));
  }
  return Json(value);
}

std::string Json::Write() const {
  JsonWriter writer(/*indented=*/false);
  writer.Value(value);
  return std::move(writer.out);
}

std::string Json::WriteIndented() const {
  JsonWriter writer(/*indented=*/true);
  writer.Value(value);
  return std::move(writer.out);
}

// Plain values

Json::Json(double number) : value(json_real(number)) {}
Json::Json(float number) : Json(ToDoubleAsPrinted(number)) {}
Json::Json(std::string_view text) : value(json_stringn(DataOrEmpty(text), text.size())) {
  if (value) return;
  std::string valid = ReplaceInvalidUtf8(text);  // the library only takes valid UTF-8
  value = json_stringn(valid.data(), valid.size());
}
Json Json::FromBool(bool value) { return Json(json_boolean(value)); }
Json Json::FromInt64(int64_t value) { return Json(json_integer(value)); }

Json::Kind Json::GetKind() const {
  switch (value ? json_typeof(value) : JSON_NULL) {
    case JSON_TRUE:
    case JSON_FALSE: return Kind::Bool;
    case JSON_INTEGER: return Kind::Integer;
    case JSON_REAL: return Kind::Double;
    case JSON_STRING: return Kind::String;
    case JSON_ARRAY: return Kind::List;
    case JSON_OBJECT: return Kind::Object;
    default: return Kind::Null;
  }
}

std::optional<bool> Json::ToBool() const {
  if (json_is_boolean(value)) return json_is_true(value);
  if (json_is_number(value)) return json_number_value(value) != 0;
  if (!json_is_string(value)) return {};
  std::string_view text = json_string_value(value);
  if (text == "true" || text == "True") return true;
  if (text == "false" || text == "False") return false;
  return {};
}

std::optional<int64_t> Json::ToInt64() const {
  if (json_is_integer(value)) return json_integer_value(value);
  if (json_is_boolean(value)) return json_is_true(value);
  if (json_is_string(value)) return ParseInt64({json_string_value(value), json_string_length(value)});
  if (!json_is_real(value)) return {};
  double rounded = std::nearbyint(json_real_value(value));
  const bool isTooLarge = std::abs(rounded) >= 0x1p63;
  if (isTooLarge) return {};
  return int64_t(rounded);
}

std::optional<double> Json::ToDouble() const {
  if (json_is_number(value)) return json_number_value(value);
  if (json_is_boolean(value)) return json_is_true(value);
  if (json_is_string(value)) return ParseDouble({json_string_value(value), json_string_length(value)});
  return {};
}

std::optional<std::string> Json::ToString() const {
  if (json_is_string(value)) return std::string(json_string_value(value), json_string_length(value));
  if (json_is_boolean(value)) return json_is_true(value) ? "True" : "False";
  if (json_is_integer(value)) return std::to_string(json_integer_value(value));
  if (json_is_real(value)) return ToShortestString(json_real_value(value));
  return {};
}

// Objects

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members) {
  Json object(json_object());
  for (auto& [name, member] : members) object.Set(name, member);
  return object;
}

Json Json::operator[](std::string_view name) const {
  return FromShared(json_object_getn(value, DataOrEmpty(name), name.size()));
}

std::vector<std::pair<std::string, Json>> Json::Members() const {
  std::vector<std::pair<std::string, Json>> members;
  members.reserve(json_object_size(value));
  for (void* i = json_object_iter(value); i; i = json_object_iter_next(value, i)) {
    members.emplace_back(std::string(json_object_iter_key(i), json_object_iter_key_len(i)),
                         FromShared(json_object_iter_value(i)));
  }
  return members;
}

void Json::Set(std::string_view name, const Json& member) {
  if (!json_is_object(value)) return Log::Error("JSON: can't set \"{}\" on a value that is not an object", name);
  json_t* copy = member.CopyForInsertion();
  const bool isSet = json_object_setn(value, DataOrEmpty(name), name.size(), copy) == 0;
  if (!isSet) {
    std::string valid = ReplaceInvalidUtf8(name);  // the library only takes valid UTF-8
    json_object_setn(value, valid.data(), valid.size(), copy);
  }
  json_decref(copy);
}

void Json::Remove(std::string_view name) { json_object_deln(value, DataOrEmpty(name), name.size()); }

Json Json::GetOrAddObject(std::string_view name) {
  if (!(*this)[name].IsObject()) Set(name, Object());
  return (*this)[name];
}

// Lists

Json Json::List(std::initializer_list<Json> items) {
  Json list(json_array());
  for (auto& item : items) list.Add(item);
  return list;
}

// Copies a shared list before returning one of its objects, because the caller may change that object, and the document
// must stay as it is.
Json Json::operator[](size_t index) const {
  Json item = SharedItem(index);
  if (!item.IsObject()) return item;
  DetachList();
  return SharedItem(index);
}

std::vector<Json> Json::Items() const {
  std::vector<Json> items;
  items.reserve(json_array_size(value));
  for (size_t i = 0; i < json_array_size(value); ++i) items.push_back((*this)[i]);
  return items;
}

void Json::Add(const Json& item) {
  if (!json_is_array(value)) return Log::Error("JSON: can't add an item to a value that is not a list");
  json_t* copy = item.CopyForInsertion();
  DetachList();
  json_array_append_new(value, copy);
}

// Objects and lists

size_t Json::Size() const { return json_is_array(value) ? json_array_size(value) : json_object_size(value); }

Json Json::Copy() const { return Json(json_deep_copy(value)); }

bool Json::operator==(const Json& other) const {
  if (IsNull() || other.IsNull()) return IsNull() && other.IsNull();
  return json_equal(value, other.value);
}

Json::Json(const Json& other) {
  const bool isOwnList = json_is_array(other.value) && !other.mayBeShared;
  value = isOwnList ? json_deep_copy(other.value) : json_incref(other.value);
}

Json::~Json() { json_decref(value); }

// Lists are copied on write, while objects are always shared. A list in a document never changes in place, so reading
// it only shares it. It is copied when the caller changes it or asks for one of its objects.
Json Json::FromShared(json_t* value) { return Json(json_incref(value)); }

Json Json::SharedItem(size_t index) const { return FromShared(json_array_get(value, index)); }

// Gives this value a list of its own, so that changing the list or its objects doesn't change the document that it came
// from.
void Json::DetachList() const {
  if (!mayBeShared) return;
  const bool isShared = value->refcount > 1;
  if (isShared) {
    json_t* copy = json_deep_copy(value);
    json_decref(value);
    value = copy;
  }
  mayBeShared = false;
}

// Returns a new reference for a document. Later changes to this value mustn't change the document, so objects and lists
// that can still change are copied.
json_t* Json::CopyForInsertion() const {
  if (!value) return json_null();
  const bool isOwnList = json_is_array(value) && !mayBeShared;
  const bool mayChangeInPlace = isOwnList || json_is_object(value);
  return mayChangeInPlace ? json_deep_copy(value) : json_incref(value);
}
