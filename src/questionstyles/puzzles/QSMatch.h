// Each tile shows one half of a value. The child drags every half onto its partner.
//
// Question fields: `a` to `d` are up to four values. "#cat" is a picture, "{{1/2}}" a fraction.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/DraggablePiece.h"

class QSMatch : public QuestionStyle {
 public:
  Ref<AudioSource> click, whoosh;
  Ref<SceneObject> tiles;  // its eight children

  void LoadQuestion(const Question& questionData) override;

  FIELDS(click, whoosh, tiles)

 private:
  static constexpr float scaleModifier = 1.25f;

  struct Half {
    Ref<SceneObject> tile;
    Ref<DraggablePiece> piece;
    std::string value;
    float initialRotation = 0;
    bool matched = false;
    Tween flight, scaling, turning;

    void ScaleTo(float scale, float seconds);
    void RotateTo(float degrees, float seconds);
  };
  std::vector<Half> halves;
  size_t halfIteration = 0;  // pairs that have snapped together

  void SetUp(SceneObject& tile, const std::string& value, float tilt);
  Half* PartnerOf(const Half& dragged);
  void HighlightPartner(Half& dragged);
  void Drop(Half& dragged);
  Half* DropTarget(const Half& dragged);
  void Join(Half& dragged, Half& target);
  void OnPairMatched();
};
