#include "engine/values/Json.h"

#include <jansson.h>

#include <charconv>
#include <cmath>

#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Numbers.h"

namespace {

// Returns the shortest string that parses to the same number. Adds ".0" if it would look like an integer.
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
      if (text[i] == '"') i = EndOfText(i + 1);
    }
    return std::move(text);
  }

 private:
  size_t EndOfText(size_t i) {
    std::vector<size_t> zeros;
    for (; i < text.size() && text[i] != '"'; ++i) {
      if (text[i] != '\\') continue;
      int unit = Escape(i);
      if (unit == 0) zeros.push_back(i);
      bool pair = IsHigh(unit) && IsLow(Escape(i + 6));
      if (!pair && (IsHigh(unit) || IsLow(unit))) Replace(i);
      i += pair ? 11 : unit >= 0 ? 5 : 1;
    }
    size_t next = text.find_first_not_of(" \t\r\n", i + 1);
    if (next != std::string::npos && text[next] == ':') {
      for (size_t zero : zeros) Replace(zero);
    }
    return i;
  }

  // Returns the UTF-16 code unit that is written as \uXXXX at this position, or -1.
  int Escape(size_t i) const {
    if (i + 6 > text.size() || text[i] != '\\' || text[i + 1] != 'u') return -1;
    int unit = 0;
    auto [end, error] = std::from_chars(&text[i + 2], &text[i] + 6, unit, 16);
    return end == &text[i] + 6 && unit >= 0 ? unit : -1;
  }
  void Replace(size_t i) { text.replace(i, 6, "\\ufffd"); }
  static bool IsHigh(int unit) { return unit >= 0xD800 && unit < 0xDC00; }
  static bool IsLow(int unit) { return unit >= 0xDC00 && unit < 0xE000; }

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
  JsonWriter writer(false);
  writer.Value(value);
  return std::move(writer.out);
}

std::string Json::WriteIndented() const {
  JsonWriter writer(true);
  writer.Value(value);
  return std::move(writer.out);
}

// Plain values

Json::Json(double number) : value(json_real(number)) {}
Json::Json(float number) : Json(ToDoubleAsPrinted(number)) {}
Json::Json(std::string_view text) : value(json_stringn(text.data() ? text.data() : "", text.size())) {
  if (value) return;
  std::string valid = ReplaceInvalidUtf8(text);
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
  if (std::abs(rounded) >= 0x1p63) return {};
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
  return FromShared(json_object_getn(value, name.data() ? name.data() : "", name.size()));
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
  if (json_object_setn(value, name.data() ? name.data() : "", name.size(), copy) != 0) {
    std::string valid = ReplaceInvalidUtf8(name);
    json_object_setn(value, valid.data(), valid.size(), copy);
  }
  json_decref(copy);
}

void Json::Remove(std::string_view name) { json_object_deln(value, name.data() ? name.data() : "", name.size()); }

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

void Json::Set(size_t index, const Json& item) {
  if (index >= json_array_size(value)) return Log::Error("JSON: a list has no index {}", index);
  json_t* copy = item.CopyForInsertion();
  DetachList();
  json_array_set_new(value, index, copy);
}

void Json::Remove(size_t index) {
  if (index >= json_array_size(value)) return;
  DetachList();
  json_array_remove(value, index);
}

// Objects and lists

size_t Json::Size() const { return json_is_array(value) ? json_array_size(value) : json_object_size(value); }

Json Json::Copy() const { return Json(json_deep_copy(value)); }

bool Json::operator==(const Json& other) const {
  if (IsNull() || other.IsNull()) return IsNull() && other.IsNull();
  return json_equal(value, other.value);
}

Json::Json(const Json& other)
    : value(json_is_array(other.value) && !other.mayBeShared ? json_deep_copy(other.value) : json_incref(other.value)) {
}

Json::~Json() { json_decref(value); }

// Lists are copied on write. A list in a document never changes in place, so reading it only shares it. It is copied
// when the caller changes it or asks for one of its objects.
Json Json::FromShared(json_t* value) { return Json(json_incref(value)); }

Json Json::SharedItem(size_t index) const { return FromShared(json_array_get(value, index)); }

void Json::DetachList() const {
  if (!mayBeShared) return;
  if (value->refcount > 1) {
    json_t* copy = json_deep_copy(value);
    json_decref(value);
    value = copy;
  }
  mayBeShared = false;
}

json_t* Json::CopyForInsertion() const {
  if (!value) return json_null();
  bool immutable = json_is_array(value) ? mayBeShared : !json_is_object(value);
  return immutable ? json_incref(value) : json_deep_copy(value);
}
