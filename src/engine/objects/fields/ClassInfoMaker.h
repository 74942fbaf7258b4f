// The templates of Fields.h. Don't include this file directly.
#pragma once

#include <new>
#include <type_traits>

template <class T>
struct ClassInfoMaker {
  static ClassInfo Make(std::string_view name) {
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__, "components get their memory from plain new");
    ClassInfo info{name, &typeid(T), sizeof(T)};
    if constexpr (!std::is_abstract_v<T>) {
      static_assert(std::is_copy_constructible_v<T>, "a component must be copyable");
      info.create = [](void* memory) -> Component* { return new (memory) T(); };
      info.copy = [](void* memory, const Component& original) -> Component* {
        return new (memory) T(static_cast<const T&>(original));
      };
    }
    // Unless T or a base class overrides Update, &T::Update points to a member of Component.
    info.updates = !std::is_same_v<decltype(&T::Update), void (Component::*)()>;
    info.lateUpdates = !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>;
    // Only classes with FIELDS or ACTIONS have the functions that list them.
    info.addMembers = [](std::vector<FieldInfo>& fields, std::vector<ActionInfo>& actions) {
      if constexpr (requires { &T::template ComponentFields<T, AddField&>; })
        T::template ComponentFields<T>(AddField{fields});
      if constexpr (requires { &T::template ComponentActions<T, AddAction&>; })
        T::template ComponentActions<T>(AddAction{actions});
    };
    return info;
  }

 private:
  template <class M>
  struct MemberParts;
  template <class Owner, class Member>
  struct MemberParts<Member Owner::*> {
    using OwnerType = Owner;
    using MemberType = Member;
  };

  // Referred<Ref<Text>>::Type is Text. It is void for members that aren't references.
  template <class M>
  struct Referred {
    using Type = void;
  };
  template <class U>
  struct Referred<Ref<U>> {
    using Type = U;
    static constexpr bool required = true;
  };
  template <class U>
  struct Referred<OptionalRef<U>> {
    using Type = U;
    static constexpr bool required = false;
  };
  template <class M>
  static constexpr bool isReference = !std::is_void_v<typename Referred<M>::Type>;

  // Element<std::vector<int>>::Type is int. It is void for members that aren't lists.
  template <class M>
  struct Element {
    using Type = void;
  };
  template <class U>
  struct Element<std::vector<U>> {
    using Type = U;
  };

  struct AddField {
    std::vector<FieldInfo>& fields;

    // Skips inherited fields, because the base class registers them. They only come up if a class has no FIELDS of its
    // own.
    template <auto Member>
    void operator()(const char* name, MemberConstant<Member>) const {
      constexpr bool isInherited = !std::is_same_v<typename MemberParts<decltype(Member)>::OwnerType, T>;
      if constexpr (!isInherited) fields.push_back(Describe<Member>(name));
    }

    template <auto Member>
    static FieldInfo Describe(const char* name) {
      using M = typename MemberParts<decltype(Member)>::MemberType;
      using ElementType = typename Element<M>::Type;
      if constexpr (isReference<M>) {
        return DescribeReference<Member, M>(name);
      } else if constexpr (isReference<ElementType>) {
        return DescribeReferences<Member, ElementType>(name);
      } else if constexpr (std::is_base_of_v<EventBase, M>) {
        FieldInfo field{name, FieldInfo::Kind::Event};
        field.event = [](Component& component) -> EventBase* { return &Get<Member>(component); };
        return field;
      } else if constexpr (IsRecord<ElementType>) {
        return DescribeRecords<Member>(name);
      } else {
        static_assert(IsParsableFieldValue<M>, "there is no ParseFieldValue for the type of this field");
        FieldInfo field{name, FieldInfo::Kind::Value};
        field.read = [](Component& component, const std::string& text) {
          ParseFieldValue(text, Get<Member>(component));
        };
        return field;
      }
    }

    template <auto Member, class Reference>
    static FieldInfo DescribeReference(const char* name) {
      FieldInfo field{name, FieldInfo::Kind::Reference};
      field.required = Referred<Reference>::required;
      field.refer = [](Component& component, SceneObject& object) {
        Reference& reference = Get<Member>(component);
        reference = object.Get<typename Referred<Reference>::Type>();
        return bool(reference);
      };
      return field;
    }

    template <auto Member, class Reference>
    static FieldInfo DescribeReferences(const char* name) {
      FieldInfo field{name, FieldInfo::Kind::References};
      field.clear = [](Component& component) { Get<Member>(component).clear(); };
      field.refer = [](Component& component, SceneObject& object) {
        const auto found = object.Get<typename Referred<Reference>::Type>();
        if (found) Get<Member>(component).push_back(found);
        return bool(found);
      };
      return field;
    }

    template <auto Member>
    static FieldInfo DescribeRecords(const char* name) {
      FieldInfo field{name, FieldInfo::Kind::Records};
      field.clear = [](Component& component) { Get<Member>(component).clear(); };
      field.addRecord = [](Component& component, const std::map<std::string, std::string>& texts) {
        ParseRecord(texts, Get<Member>(component).emplace_back());
      };
      return field;
    }

    template <auto Member>
    static auto& Get(Component& component) {
      return static_cast<T&>(component).*Member;
    }

    template <class Record>
    static void ParseRecord(const std::map<std::string, std::string>& attributes, Record& record) {
      size_t parsedCount = 0;
      VisitMembers<Record>([&](const char* name, auto member) {
        const auto text = attributes.find(name);
        if (text == attributes.end()) return;
        ParseFieldValue(text->second, record.*member);
        ++parsedCount;
      });
      if (parsedCount != attributes.size()) throw ValueError("an item has an attribute that its record doesn't have");
    }
  };

  struct AddAction {
    std::vector<ActionInfo>& actions;

    template <class Operation>
    void operator()(const char* name, Operation) const {
      ActionInfo action{name};
      if constexpr (std::is_invocable_v<Operation, T&>)
        action.call = [](Component& component) { Operation()(static_cast<T&>(component)); };
      if constexpr (std::is_invocable_v<Operation, T&, const ActionArgument&>)
        action.callWithArgument = [](Component& component, const ActionArgument& argument) {
          Operation()(static_cast<T&>(component), argument);
        };
      static_assert(std::is_invocable_v<Operation, T&> || std::is_invocable_v<Operation, T&, const ActionArgument&>,
                    "an action can take one argument at most");
      actions.push_back(action);
    }
  };
};
