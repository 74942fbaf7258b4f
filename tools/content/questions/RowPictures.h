// The pictures that rows name, and the drawings that a family of styles makes from such a name:
//
//   static std::optional<std::string> DrawDice(const std::string& name) { … }   // SVG for "dice_5", else none
//   QUESTION_DRAWING(DrawDice)
//
// A drawing throws for a name of its kind that it cannot draw, such as "dice_9".
#pragma once

#include <optional>
#include <set>
#include <string>

#include "tools/content/curriculum/Curriculum.h"

// Every name that follows a #.
std::set<std::string> PicturesOf(const CurriculumQuestion& row);

using QuestionDrawing = std::optional<std::string> (*)(const std::string& name);
bool AddQuestionDrawing(QuestionDrawing draw);
// By a family's own drawings or by DrawQuestionPicture. None for a picture that is not drawn from its name.
std::optional<std::string> DrawNamedPicture(const std::string& name);

#define QUESTION_DRAWING(draw) [[maybe_unused]] static const bool draw##IsKnown = AddQuestionDrawing(draw);
