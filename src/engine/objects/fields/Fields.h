// FIELDS and ACTIONS declare what layout files can set and call. COMPONENT registers the class. See Component.h.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/objects/fields/ActionArgument.h"
#include "engine/objects/fields/FieldValues.h"
#include "engine/values/Members.h"

class Component;
class SceneObject;
class EventBase;

struct FieldInfo {
  std::string_view name;
  enum class Kind { Reference, References, Event, Value, Records } kind;
  bool required = false;  // a layout file must fill it

  // Each function is only set for the kinds of field named in its comment.
  // Reference, References: makes the field refer to the object or its component. False if there is no such component.
  bool (*refer)(Component&, SceneObject&) = nullptr;
  void (*clear)(Component&) = nullptr;                                                 // References, Records
  EventBase* (*event)(Component&) = nullptr;                                           // Event
  void (*read)(Component&, const std::string&) = nullptr;                              // Value; throws ValueError
  void (*addRecord)(Component&, const std::map<std::string, std::string>&) = nullptr;  // Records
};

struct ActionInfo {
  std::string_view name;
  void (*call)(Component&) = nullptr;                                     // null if the action needs an argument
  void (*callWithArgument)(Component&, const ActionArgument&) = nullptr;  // null if the action takes no argument
};

struct ClassInfo {
  std::string_view name;
  const std::type_info* type;
  size_t size;
  Component* (*create)(void* memory) = nullptr;  // null for an abstract class
  Component* (*copy)(void* memory, const Component& original) = nullptr;
  bool updates = false, lateUpdates = false;
  void (*addMembers)(std::vector<FieldInfo>&, std::vector<ActionInfo>&) = nullptr;  // adds only the class's own members
};

// Both include inherited members, nearest base first. Built on first use, as a launch needs only a few classes.
const std::vector<FieldInfo>& FieldsOf(const ClassInfo& info);
const std::vector<ActionInfo>& ActionsOf(const ClassInfo& info);
const FieldInfo* FindField(const ClassInfo& info, std::string_view name);
const ActionInfo* FindAction(const ClassInfo& info, std::string_view name);

const ClassInfo* FindClass(std::string_view name);
const ClassInfo& FindClass(const std::type_info& type);
bool DerivesFrom(const ClassInfo& derived, const ClassInfo& base);
bool RegisterClass(ClassInfo info);  // aborts if the name is taken

template <class T>
const ClassInfo& ClassInfoOf() {
  static const ClassInfo& info = FindClass(typeid(T));
  return info;
}

template <auto Member>
struct MemberConstant {};

#define FIELDS_ENTRY(member) visitor(#member, MemberConstant<&Self::member>());
#define FIELDS(...)                                                 \
  template <class Self, class Visitor>                              \
  static void ComponentFields([[maybe_unused]] Visitor&& visitor) { \
    EACH(FIELDS_ENTRY, __VA_ARGS__)                                 \
  }

// The lambda's return type makes it callable only if the function accepts the argument, which AddAction checks.
#define ACTIONS_ENTRY(operation)                                                                               \
  visitor(#operation, [](Self& self, const auto&... argument) -> decltype((void)self.operation(argument...)) { \
    (void)self.operation(argument...);                                                                         \
  });
#define ACTIONS(...)                                                 \
  template <class Self, class Visitor>                               \
  static void ComponentActions([[maybe_unused]] Visitor&& visitor) { \
    EACH(ACTIONS_ENTRY, __VA_ARGS__)                                 \
  }

#define COMPONENT(Type) \
  [[maybe_unused]] static const bool registered##Type = RegisterClass(ClassInfoMaker<Type>::Make(#Type));

#include "engine/objects/fields/ClassInfoMaker.h"
