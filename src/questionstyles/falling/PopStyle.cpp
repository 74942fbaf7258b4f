#include "questionstyles/falling/PopStyle.h"

void PopStyle::Pop(bool isCorrect, const Ref<AudioSource>& sound) {
  if (isCorrect) {
    sound->Play();
    --tilesLeft;
  } else {
    MarkAnswer(false);
  }
  if (tilesLeft < 1) MarkAnswer(true);
}
