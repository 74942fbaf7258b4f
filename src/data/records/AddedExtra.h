// An assignment: a concept that a child should practise from a given date on.
#pragma once

#include <optional>
#include <string>

#include "data/records/Concept.h"

struct AddedExtra {
  int32_t id = 0, concept_id = 0;
  int32_t user_id = 0;    // the child's ID
  int32_t completed = 0;  // 1 once it is done
  int32_t modified_by = 0;
  std::string date_to_show;  // "yyyy-MM-dd HH:mm:ss"
  std::optional<int32_t> set_by_type_id;
  std::string updated_at;
  std::optional<bool> question_only;

  // Not stored. Only set for assignments with a custom concept, and includes its first questions.
  std::optional<Concept> concept_;  // "concept" in JSON, but that is a C++ keyword

  template <class Self, class Visitor>
  static constexpr void RecordMembers(Visitor&& visitor) {
    EACH(MEMBER_ENTRY, id, concept_id, user_id, completed, modified_by, date_to_show, set_by_type_id, updated_at,
         question_only)
    visitor("concept", &Self::concept_);
  }
  TABLE("AddedExtra", PrimaryKey(&AddedExtra::id),
        NotNull(&AddedExtra::concept_id, &AddedExtra::user_id, &AddedExtra::completed, &AddedExtra::modified_by,
                &AddedExtra::date_to_show),
        Indexed(&AddedExtra::concept_id, &AddedExtra::user_id))
};
