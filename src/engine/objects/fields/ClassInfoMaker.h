// The templates of Fields.h. Don't include this file directly.
#pragma once

#include <new>
#include <type_traits>

template <class T>
struct ClassInfoMaker {
  static ClassInfo Make(std::string_view name) {
    ClassInfo info{name, &typeid(T), sizeof(T), alignof(T)};
    if constexpr (!std::is_abstract_v<T>) {
      static_assert(std::is_copy_constructible_v<T>, "a component must be copyable");
      info.create = [](void* memory) -> Component* { return new (memory) T(); };
      info.copy = [](void* memory, const Component& original) -> Component* {
        return new (memory) T(static_cast<const T&>(original));
      };
    }
    info.updates = !std::is_same_v<decltype(&T::Update), void (Component::*)()>;
    info.lateUpdates = !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>;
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
  struct Element {
    using Type = void;
  };
  template <class U>
  struct Element<std::vector<U>> {
    using Type = U;
  };

  struct AddField {
    std::vector<FieldInfo>& fields;

    template <auto Member>
    void operator()(const char* name, MemberConstant<Member>) const {
      using Parts = MemberParts<decltype(Member)>;
      using M = typename Parts::MemberType;
      using ElementType = typename Element<M>::Type;
      // Skips inherited fields, because the base class registers them. They only come up if a class has no FIELDS of
      // its own.
      if constexpr (std::is_same_v<typename Parts::OwnerType, T>) {
        FieldInfo field{name, FieldInfo::Kind::Value};
        if constexpr (!std::is_void_v<typename Referred<M>::Type>) {
          field.kind = FieldInfo::Kind::Reference;
          field.required = Referred<M>::required;
          field.refer = [](Component& component, SceneObject& object) {
            return bool(Part<Member>(component) = object.Get<typename Referred<M>::Type>());
          };
        } else if constexpr (!std::is_void_v<typename Referred<ElementType>::Type>) {
          field.kind = FieldInfo::Kind::References;
          field.clear = [](Component& component) { Part<Member>(component).clear(); };
          field.refer = [](Component& component, SceneObject& object) {
            auto found = object.Get<typename Referred<ElementType>::Type>();
            if (found) Part<Member>(component).push_back(found);
            return bool(found);
          };
        } else if constexpr (std::is_base_of_v<EventBase, M>) {
          field.kind = FieldInfo::Kind::Event;
          field.event = [](Component& component) -> EventBase* { return &Part<Member>(component); };
        } else if constexpr (IsRecord<ElementType>) {
          field.kind = FieldInfo::Kind::Records;
          field.clear = [](Component& component) { Part<Member>(component).clear(); };
          field.addRecord = [](Component& component, const std::map<std::string, std::string>& texts) {
            ParseRecord(texts, Part<Member>(component).emplace_back());
          };
        } else {
          static_assert(IsParsableFieldValue<M>, "there is no ParseFieldValue for the type of this field");
          field.read = [](Component& component, const std::string& text) {
            ParseFieldValue(text, Part<Member>(component));
          };
        }
        fields.push_back(field);
      }
    }

    template <auto Member>
    static auto& Part(Component& component) {
      return static_cast<T&>(component).*Member;
    }

    template <class Record>
    static void ParseRecord(const std::map<std::string, std::string>& attributes, Record& record) {
      size_t used = 0;
      VisitMembers<Record>([&](const char* name, auto member) {
        auto text = attributes.find(name);
        if (text == attributes.end()) return;
        ParseFieldValue(text->second, record.*member);
        ++used;
      });
      if (used != attributes.size()) throw ValueError("an item has an attribute that its record doesn't have");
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
