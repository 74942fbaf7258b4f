#pragma once

#include "engine/text/Text.h"

// Returns where to tap to put the caret after this many characters.
inline Vec2 CaretPlace(const SceneObject& text, int characters) {
  const Caret caret = text.Get<Text>()->Layout().CaretAt(characters);
  return text.LocalToCanvas().Point({caret.x, (caret.bottom + caret.top) / 2});
}
