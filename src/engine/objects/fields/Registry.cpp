// Finds component classes by name or type, and lists their fields and actions, including inherited ones.
#include <cxxabi.h>

#include <algorithm>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/objects/Component.h"

namespace {
struct RegisteredClass {
  ClassInfo info;
  bool hasMembers = false;  // the lists below are filled
  std::vector<FieldInfo> fields;
  std::vector<ActionInfo> actions;
};

// Created on first use, because components register themselves before main runs.
std::unordered_map<std::type_index, std::unique_ptr<RegisteredClass>>& ClassesByType() {
  static std::unordered_map<std::type_index, std::unique_ptr<RegisteredClass>> classes;
  return classes;
}
std::unordered_map<std::string_view, RegisteredClass*>& ClassesByName() {
  static std::unordered_map<std::string_view, RegisteredClass*> classes;
  return classes;
}

// Returns the direct base classes. The compiler records them in the type_info, so COMPONENT doesn't have to name them.
std::vector<const std::type_info*> BasesOf(const std::type_info& type) {
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) return {single->__base_type};
  std::vector<const std::type_info*> bases;
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
    for (unsigned i = 0; i < several->__base_count; ++i) bases.push_back(several->__base_info[i].__base_type);
  return bases;
}

// Adds the fields and actions of `type`, and then those of its base classes.
void AddMembersOf(const std::type_info& type, RegisteredClass& target) {
  const auto found = ClassesByType().find(type);
  const bool isRegistered = found != ClassesByType().end();
  if (isRegistered) found->second->info.addMembers(target.fields, target.actions);
  for (const std::type_info* base : BasesOf(type)) AddMembersOf(*base, target);
}

RegisteredClass& GetWithMembers(const ClassInfo& info) {
  RegisteredClass& registered = *ClassesByType().at(*info.type);
  if (!registered.hasMembers) {
    AddMembersOf(*info.type, registered);
    registered.hasMembers = true;
  }
  return registered;
}
}  // namespace

bool RegisterClass(ClassInfo info) {
  auto registered = std::make_unique<RegisteredClass>();
  registered->info = std::move(info);
  const bool isNew = ClassesByName().emplace(registered->info.name, registered.get()).second;
  if (!isNew) {
    std::fprintf(stderr, "Two components are called %s\n", std::string(registered->info.name).c_str());
    std::abort();
  }
  ClassesByType()[*registered->info.type] = std::move(registered);
  return true;
}

const ClassInfo* FindClass(std::string_view name) {
  auto found = ClassesByName().find(name);
  return found == ClassesByName().end() ? nullptr : &found->second->info;
}

const ClassInfo& FindClass(const std::type_info& type) {
  auto found = ClassesByType().find(type);
  if (found == ClassesByType().end()) throw std::logic_error(std::string("COMPONENT is missing for ") + type.name());
  return found->second->info;
}

const std::vector<FieldInfo>& FieldsOf(const ClassInfo& info) { return GetWithMembers(info).fields; }
const std::vector<ActionInfo>& ActionsOf(const ClassInfo& info) { return GetWithMembers(info).actions; }

static bool HasBase(const std::type_info& type, const std::type_info& base) {
  return std::ranges::any_of(BasesOf(type), [&](const std::type_info* directBase) {
    return *directBase == base || HasBase(*directBase, base);
  });
}
bool DerivesFrom(const ClassInfo& derived, const ClassInfo& base) { return HasBase(*derived.type, *base.type); }

template <class Info>
static const Info* FindNamed(const std::vector<Info>& members, std::string_view name) {
  const auto found = std::ranges::find(members, name, &Info::name);
  return found == members.end() ? nullptr : &*found;
}

const FieldInfo* FindField(const ClassInfo& info, std::string_view name) { return FindNamed(FieldsOf(info), name); }
const ActionInfo* FindAction(const ClassInfo& info, std::string_view name) { return FindNamed(ActionsOf(info), name); }
