// A JSON value. Objects are shared: reading one from a document gives you the document's own object, so changing it
// changes the document. Everything else is a value: lists are copied when read, and whatever you write is copied, too.
//
//   Json maths = document["maths"];
//   maths.Set("points", maths.Get("points", 0) + 5);   // the document has them now
//
// To read and write records, use JsonRecords.h.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct json_t;

// The message says where the mistake is, but never quotes a value, which may be private.
struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// The text isn't valid JSON.
struct JsonSyntaxError : JsonError {
  using JsonError::JsonError;
};

template <class T>
concept JsonInteger = std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char>;

class Json {
 public:
  enum class Kind { Null, Bool, Integer, Double, String, List, Object };

  Json() = default;
  Json(std::nullptr_t) {}
  template <std::same_as<bool> T>
  Json(T value) : Json(FromBool(value)) {}
  template <JsonInteger T>
  Json(T value) : Json(FromInt64(int64_t(value))) {}
  Json(double value);
  Json(float value);  // 0.1f becomes 0.1
  Json(const char* text) : Json(std::string_view(text)) {}
  Json(const std::string& text) : Json(std::string_view(text)) {}
  Json(std::string_view text);
  static Json Object(std::initializer_list<std::pair<std::string_view, Json>> members = {});
  static Json List(std::initializer_list<Json> items = {});

  // Throws a JsonSyntaxError with line and column.
  static Json Parse(std::string_view text);
  std::string Write() const;
  std::string WriteIndented() const;

  // 3 is an Integer, 3.0 is a Double.
  Kind GetKind() const;
  bool IsNull() const { return GetKind() == Kind::Null; }
  bool IsString() const { return GetKind() == Kind::String; }
  bool IsList() const { return GetKind() == Kind::List; }
  bool IsObject() const { return GetKind() == Kind::Object; }
  // Returns true if there was no such member or item, false if it was there but null.
  bool IsMissing() const { return !value; }

  // Convert the value leniently: "12" to 12, 2.7 to 3, 12 to "12", 1 to true. Return nullopt if that's impossible.
  std::optional<bool> ToBool() const;
  std::optional<int64_t> ToInt64() const;
  std::optional<double> ToDouble() const;
  std::optional<std::string> ToString() const;
  // Convert in the same way, but return a fallback if that's impossible: json.As(0), json.As<std::string>().
  template <class T>
  T As(T fallback = {}) const;

  // Members of an object, in the order in which they were first added.
  bool Has(std::string_view name) const { return !(*this)[name].IsMissing(); }
  Json operator[](std::string_view name) const;
  template <class T>
  T Get(std::string_view name, T fallback) const {
    return (*this)[name].As(std::move(fallback));
  }
  std::string Get(std::string_view name, const char* fallback) const { return Get<std::string>(name, fallback); }
  std::vector<std::pair<std::string, Json>> Members() const;
  void Set(std::string_view name, const Json& value);
  void Remove(std::string_view name);
  // Returns the member of this name. If it isn't an object yet, replaces it with an empty one.
  Json GetOrAddObject(std::string_view name);

  // Items of a list. Changing an object in a list doesn't change the document until you write the list back.
  Json operator[](size_t index) const;
  std::vector<Json> Items() const;
  void Add(const Json& value);

  // Returns the number of members or items.
  size_t Size() const;
  // Returns a deep copy.
  Json Copy() const;
  // Compares the content. 3 and 3.0 differ, but the order of members doesn't matter.
  bool operator==(const Json& other) const;

  Json(const Json& other);
  Json(Json&& other) noexcept : value(std::exchange(other.value, nullptr)), mayBeShared(other.mayBeShared) {}
  Json& operator=(Json other) noexcept {
    std::swap(value, other.value);
    std::swap(mayBeShared, other.mayBeShared);
    return *this;
  }
  ~Json();

 private:
  friend struct JsonRecords;

  // Takes over one reference to `value`.
  explicit Json(json_t* value) : value(value) {}
  static Json FromBool(bool value);
  static Json FromInt64(int64_t value);
  static Json FromShared(json_t* value);
  Json SharedItem(size_t index) const;
  void DetachList() const;
  json_t* CopyForInsertion() const;

  mutable json_t* value = nullptr;
  // True for a list that may still be shared with a document. DetachList copies such a list before it is changed, or
  // before one of its objects is returned. From then on, this is false, and copies of the list are deep, because the
  // list or that object may change at any time.
  mutable bool mayBeShared = true;
};

template <class T>
T Json::As(T fallback) const {
  if constexpr (std::same_as<T, bool>) {
    return ToBool().value_or(fallback);
  } else if constexpr (std::integral<T>) {
    auto whole = ToInt64();
    return whole && std::in_range<T>(*whole) ? T(*whole) : fallback;
  } else if constexpr (std::floating_point<T>) {
    auto number = ToDouble();
    return number ? T(*number) : fallback;
  } else {
    static_assert(std::same_as<T, std::string>, "As() can't read lists, objects or records.");
    auto text = ToString();
    return text ? std::move(*text) : std::move(fallback);
  }
}
