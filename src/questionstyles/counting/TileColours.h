#pragma once

#include "core/colours/BrandColor.h"
#include "engine/values/Random.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/AnswerPanel.h"

namespace counting {

// Gives each answer a different tile colour.
inline void PaintInTileColours(AnswerPanel& panel) {
  auto colours = BrandColor::tileColors;
  Random::Shuffle(colours);
  size_t next = 0;
  for (const Ref<AnswerBox>& box : panel.object->GetAllInSubtree<AnswerBox>(true))
    box->ring->SetColor(colours.at(next++));
}

}  // namespace counting
