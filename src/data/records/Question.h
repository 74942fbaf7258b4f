// A question in a concept. Its question style parses the strings.
#pragma once

#include <string>

#include "engine/storage/Table.h"

struct Question {
  int64_t id = 0;  // used in children's documents and in the names of speech clips
  int32_t concept_id = 0;
  int32_t question_number = 0;  // within the concept: starts at 1, and goes from easy to hard
  std::string question;
  std::string question_type;  // the style that plays it
  std::string a, b, c, d;
  int32_t show_hide = 0;  // 1 for a comprehension question in the English product
  std::string hint;
  std::string updated_at;

  // Returns the code of its question style: "mc" for "MC 2".
  std::string StyleCode() const;

  RECORD(id, concept_id, question_number, question, question_type, a, b, c, d, show_hide, hint, updated_at)
  TABLE("Question", PrimaryKey(&Question::id),
        NotNull(&Question::concept_id, &Question::question_number, &Question::question), Indexed(&Question::concept_id))
};
