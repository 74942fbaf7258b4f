#include "rewards/jukebox/JukeboxNowPlayingText.h"

#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "localisation/Terms.h"

COMPONENT(JukeboxNowPlayingText)

void JukeboxNowPlayingText::SetText(const std::string& text) {
  Text& line = *object->Get<Text>();
  line.SetText(text);

  // The title scrolls from the middle until it's out of sight, and a bit further.
  constexpr float extraWidth = 100;
  distanceToMove = (line.PreferredSize().x + object->Parent()->Width() + extraWidth) * 0.5f;
  scrollText = true;
  StartTextAnimation();
}

void JukeboxNowPlayingText::ResetText() {
  object->Get<Text>()->SetText(Terms::messageSelectASong());
  scrollText = false;
  StartTextAnimation();
}

void JukeboxNowPlayingText::StartTextAnimation() {
  animation.Stop();
  Tweens::StopTweensOf(*object);
  object->SetLocalPosition({});
  if (scrollText && object->IsActive()) animation = SongTitleAnimation();
}

Routine JukeboxNowPlayingText::SongTitleAnimation() {
  const float seconds = distanceToMove / songTitleSpeed;
  while (true) {
    co_await Seconds(1);
    co_await Tweens::MoveLocalXTo(*object, -distanceToMove, seconds).With(Ease::Linear);

    // Come back in from the right.
    object->SetLocalPosition({distanceToMove, 0});
    co_await Tweens::MoveLocalXTo(*object, 0, seconds).With(Ease::Linear);
  }
}
