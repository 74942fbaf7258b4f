#include "concepts/scrolling/around/TextSpeaker.h"

COMPONENT(TextSpeaker)

// Not built yet: it is silent, and keeps its colours.
void TextSpeaker::Play() {}
void TextSpeaker::PlayOnClick() {}
void TextSpeaker::UpdateSpeaker(bool isActive, bool isDisabled) { border->object->SetActive(!hideBorder); }
bool TextSpeaker::CurrentlyPlaying() const { return false; }
