#include "questionstyles/parts/keys/TypingCursor.h"

#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

COMPONENT(TypingCursor)

void TypingCursor::Start() {
  Ref<Group> group = object->Get<Group>();
  Tweens::Number(*group, 1, 0, 1, [group](float opacity) { group->SetOpacity(opacity); }).Loop(-1, true);
}

void TypingCursor::LateUpdate() {
  const TextLayout& text = object->Parent()->Get<Text>()->Layout();
  Caret end = text.CaretAt(int(text.Characters().size()) - trailingCharacters);
  float gap = text.Characters().empty() ? 0 : object->Width();
  object->SetLocalPosition({end.x + gap, (end.bottom + end.top) / 2});
}
