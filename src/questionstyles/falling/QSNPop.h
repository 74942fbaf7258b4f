// Numbers or pictures fall down the screen, and the child pops the right ones.
//
// Question fields: `a` has the right answers, "2|4|6", and `b` the wrong ones. Commas separate the things on one tile.
#pragma once

#include "questionstyles/falling/FallingTiles.h"
#include "questionstyles/falling/PopStyle.h"

class QSNPop : public PopStyle {
 public:
  std::vector<Ref<SceneObject>> tileLayouts;  // templates for tiles with one thing on them, with two, and so on
  Ref<FallingTiles> fallingTiles;
  Ref<AudioSource> popSound;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(tileLayouts, fallingTiles, popSound)

 private:
  static constexpr float tileDelay = 4.5f;

  void AddTile(const std::string& answer, bool isCorrect);
};
