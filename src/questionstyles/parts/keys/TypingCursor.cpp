#include "questionstyles/parts/keys/TypingCursor.h"

#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

COMPONENT(TypingCursor)

void TypingCursor::Start() {
  const Ref<Group> group = object->Get<Group>();
  auto setOpacity = [group](float opacity) { group->SetOpacity(opacity); };
  Tweens::Number(*group, 1, 0, 1, setOpacity).Loop(-1, /*pingPong=*/true);
}

void TypingCursor::LateUpdate() {
  const TextLayout& text = object->Parent()->Get<Text>()->Layout();
  const int length = int(text.Characters().size());
  const Caret caret = text.CaretAt(length - trailingCharacters);
  const float gap = length == 0 ? 0 : object->Width();
  object->SetLocalPosition({caret.x + gap, (caret.bottom + caret.top) / 2});
}
