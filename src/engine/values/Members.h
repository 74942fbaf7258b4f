// Lists the members of a class once, so that readers, writers and loaders can iterate over them by name.
//
//   struct Concept {
//     int64_t id = 0;
//     std::string title;
//     RECORD(id, title)
//   };
//   VisitMembers<Concept>([](const char* name, auto member) { … member is &Concept::id … });
#pragma once

#include <type_traits>
#include <utility>

// EACH(macro, a, b, c) gives macro(a) macro(b) macro(c), for up to about 300 arguments. A macro can't call itself, so
// each EACH_STEP only prepares the next one, and EACH_EXPAND makes the preprocessor go over the result again and again.
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(__VA_ARGS__))))
#define EACH_EXPAND4(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) __VA_ARGS__
#define EACH(macro, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(macro, __VA_ARGS__)))
#define EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(EACH_AGAIN EACH_PARENS(macro, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP

#define MEMBER_ENTRY(member) visitor(#member, &Self::member);

// Makes a class a record, for JSON documents and database rows. Adds no data members.
#define RECORD(...)                                        \
  template <class Self, class Visitor>                     \
  static constexpr void RecordMembers(Visitor&& visitor) { \
    EACH(MEMBER_ENTRY, __VA_ARGS__)                        \
  }

template <class T>
concept IsRecord = requires { T::template RecordMembers<T>([](const char*, auto) {}); };

template <IsRecord T, class Visitor>
constexpr void VisitMembers(Visitor&& visitor) {
  T::template RecordMembers<T>(std::forward<Visitor>(visitor));
}
