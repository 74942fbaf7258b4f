// The argument that a layout file or an event passes to an action: a string, number, Boolean, object, or the event's
// own struct. It converts itself to the parameter type of the action's function.
#pragma once

#include <string>
#include <typeinfo>
#include <variant>

#include "engine/objects/Ref.h"
#include "engine/objects/fields/FieldValues.h"

class SceneObject;

class ActionArgument {
 public:
  ActionArgument() = default;
  static ActionArgument Literal(std::string text) { return ActionArgument(std::move(text)); }
  static ActionArgument Object(Ref<SceneObject> object) { return ActionArgument(std::move(object)); }
  // The result is only valid as long as `value`, because it just points to an event's struct.
  template <class T>
  static ActionArgument Of(const T& value) {
    if constexpr (std::is_same_v<T, std::string>) return ActionArgument(value);
    else if constexpr (std::is_same_v<T, bool>) return ActionArgument(value);
    else if constexpr (std::is_arithmetic_v<T>) return ActionArgument(double(value));
    else return ActionArgument(RecordPointer{&value, &typeid(T)});
  }

  // An event's struct only converts to its own type. Numbers and Booleans convert to each other. Text is parsed like a
  // field's value.
  template <class T>
  operator T() const {
    if constexpr (std::is_same_v<T, Ref<SceneObject>>) {
      if (auto* object = std::get_if<Ref<SceneObject>>(&value)) return *object;
    } else {
      if (const T* record = GetRecord<T>()) return *record;
      if constexpr (std::is_arithmetic_v<T>) {
        if (auto* number = std::get_if<double>(&value)) return T(*number);
        if (auto* truth = std::get_if<bool>(&value)) return T(*truth);
      }
      if constexpr (IsParsableFieldValue<T>) {
        if (auto* text = std::get_if<std::string>(&value)) return Parse<T>(*text);
      }
    }
    throw ValueError("the action's argument has the wrong type");
  }

 private:
  struct RecordPointer {
    const void* pointer;
    const std::type_info* type;
  };
  using Value = std::variant<std::monostate, bool, double, std::string, Ref<SceneObject>, RecordPointer>;
  explicit ActionArgument(Value value) : value(std::move(value)) {}

  // Returns the event's struct, or null if it has another type.
  template <class T>
  const T* GetRecord() const {
    auto* record = std::get_if<RecordPointer>(&value);
    const bool hasType = record && *record->type == typeid(T);
    return hasType ? static_cast<const T*>(record->pointer) : nullptr;
  }
  template <class T>
  static T Parse(const std::string& text) {
    T result{};
    ParseFieldValue(text, result);
    return result;
  }

  Value value;
};
