// Reads the steps of a task's hint from its record.
#pragma once

#include <algorithm>

#include "concepts/scrolling/ConceptData.h"

struct HintStep {
  std::string kind;  // "text" or "image"
  std::string content, speech;
};

// In records, the answer has the kind "answer text" or "answer image".
inline const std::string answerPrefix = "answer ";

inline std::vector<HintStep> HintStepsOf(const CDElement& record, bool withAnswer) {
  const size_t stepCount =
      std::min({record.hintContentTypes.size(), record.hintContent.size(), record.hintContentAudio.size()});
  std::vector<HintStep> steps;
  for (size_t i = 0; i < stepCount; i++) {
    std::string kind = record.hintContentTypes[i];
    const bool isAnswer = kind.starts_with(answerPrefix);
    if (isAnswer && !withAnswer) continue;
    if (isAnswer) kind.erase(0, answerPrefix.size());
    steps.push_back({.kind = kind, .content = record.hintContent[i], .speech = record.hintContentAudio[i]});
  }
  return steps;
}
