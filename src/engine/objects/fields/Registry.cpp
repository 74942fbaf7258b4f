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
  bool complete = false;  // the lists below are filled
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

// Returns the direct base classes, which the compiler records in the type_info.
std::vector<const std::type_info*> BasesOf(const std::type_info& type) {
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) return {single->__base_type};
  std::vector<const std::type_info*> bases;
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
    for (unsigned i = 0; i < several->__base_count; ++i) bases.push_back(several->__base_info[i].__base_type);
  return bases;
}

void Complete(RegisteredClass& target, const std::type_info& type) {
  if (auto found = ClassesByType().find(type); found != ClassesByType().end())
    found->second->info.addMembers(target.fields, target.actions);
  for (const std::type_info* base : BasesOf(type)) Complete(target, *base);
}

RegisteredClass& Completed(const ClassInfo& info) {
  RegisteredClass& registered = *ClassesByType().at(*info.type);
  if (!registered.complete) {
    Complete(registered, *info.type);
    registered.complete = true;
  }
  return registered;
}
}  // namespace

bool RegisterClass(ClassInfo info) {
  auto registered = std::make_unique<RegisteredClass>();
  registered->info = std::move(info);
  if (!ClassesByName().emplace(registered->info.name, registered.get()).second) {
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

const std::vector<FieldInfo>& FieldsOf(const ClassInfo& info) { return Completed(info).fields; }
const std::vector<ActionInfo>& ActionsOf(const ClassInfo& info) { return Completed(info).actions; }

static bool HasBase(const std::type_info& type, const std::type_info& base) {
  auto bases = BasesOf(type);
  return std::any_of(bases.begin(), bases.end(), [&](auto* one) { return *one == base || HasBase(*one, base); });
}
bool DerivesFrom(const ClassInfo& derived, const ClassInfo& base) { return HasBase(*derived.type, *base.type); }

template <class Info>
static const Info* FindNamed(const std::vector<Info>& all, std::string_view name) {
  auto found = std::ranges::find(all, name, &Info::name);
  return found == all.end() ? nullptr : &*found;
}

const FieldInfo* FindField(const ClassInfo& info, std::string_view name) { return FindNamed(FieldsOf(info), name); }
const ActionInfo* FindAction(const ClassInfo& info, std::string_view name) { return FindNamed(ActionsOf(info), name); }
