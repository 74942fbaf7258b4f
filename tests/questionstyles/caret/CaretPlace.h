#pragma once

#include "engine/text/Text.h"

// Where a finger goes to set the caret behind so many characters.
inline Vec2 CaretPlace(const SceneObject& text, int characters) {
  const Caret caret = text.Get<Text>()->Layout().CaretAt(characters);
  return text.ToCanvas().Point({caret.x, (caret.bottom + caret.top) / 2});
}
