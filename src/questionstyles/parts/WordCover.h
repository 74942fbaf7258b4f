// A word that the child looks at and then covers, by dragging the tab or tapping it. On a keyboard the right arrow
// covers and the left one uncovers it.
//
//   <use template="questionstyles/WordCover" name="track" size="615 96"/>     sliderTab="track/sliderTab"
//   sliderTab->ShowWord("because");
//   sliderTab->onLetGo = {this, [this](bool isCovered) { … }};
#pragma once

#include <string>

#include "engine/text/Text.h"
#include "ui/Callback.h"
#include "ui/CoverTab.h"

class WordCover : public CoverTab, public HandlesPointerDown, public HandlesPointerUp, public HandlesPointerClick {
 public:
  Ref<Text> coveredWord;
  Ref<SceneObject> arrow, instruction;
  Callback<> onTouched;    // until it is let go, it is neither covered nor open
  Callback<bool> onLetGo;  // with whether the word is covered

  void ShowWord(const std::string& word);
  bool IsCovered() const;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void Update() override;

  FIELDS(coveredWord, arrow, instruction)

 private:
  float coverOffset = 1;  // how much of the track is covered when the whole word is

  void MeasureTrack();
  void Cover(bool covered);
  void LetGo();
};
