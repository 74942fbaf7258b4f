// What the counting styles' multiple-choice questions have in common.
#pragma once

#include <string>
#include <vector>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Random.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/AnswerPanel.h"

namespace counting {

// Returns the right number and three other random ones from 0 to `maxNumber`. If there aren't that many numbers,
// returns only the right one.
inline std::vector<std::string> NumberAnswers(int rightNumber, int maxNumber) {
  constexpr int answerCount = 4;
  std::vector<int> numbers = {rightNumber};
  QTemplate::PopulateValues(numbers, answerCount, /*minValue=*/0, maxNumber);
  std::vector<std::string> answers;
  for (int number : numbers) answers.push_back(std::to_string(number));
  return answers;
}

// Gives each answer a different tile colour.
inline void PaintInTileColours(AnswerPanel& panel) {
  auto colours = BrandColor::tileColors;
  Random::Shuffle(colours);
  const std::vector<Ref<AnswerBox>> boxes = panel.object->GetAllInSubtree<AnswerBox>(true);
  for (size_t i = 0; i < boxes.size(); ++i) boxes[i]->ring->SetColor(colours.at(i));
}

inline void FadeIn(const AnswerPanel& panel, float seconds) {
  const Ref<Group> group = panel.object->GetOrAdd<Group>();
  group->SetOpacity(0);
  Tweens::FadeTo(*group, 1, seconds);
}

}  // namespace counting
