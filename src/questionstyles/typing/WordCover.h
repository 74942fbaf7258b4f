// A word that the child looks at and then covers, by dragging or tapping the tab. On a physical keyboard, the right
// arrow key covers the word, and the left one uncovers it.
//
//   <use template="questionstyles/WordCover" name="track" size="615 96"/>     sliderTab="track/sliderTab"
//   sliderTab->SetWord("because");
//   sliderTab->onReleased = {this, [this](bool isCovered) { … }};
#pragma once

#include <string>

#include "engine/text/Text.h"
#include "ui/Callback.h"
#include "ui/CoverTab.h"

class WordCover : public CoverTab, public HandlesPointerDown, public HandlesPointerUp, public HandlesPointerClick {
 public:
  Ref<Text> coveredWord;
  Ref<SceneObject> arrow, instruction;
  Callback<> onTouched;       // until `onReleased`, the word counts as neither covered nor open
  Callback<bool> onReleased;  // gets true if the word is covered

  void SetWord(const std::string& word);
  bool IsCovered() const;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void Update() override;

  FIELDS(coveredWord, arrow, instruction)

 private:
  float coverOffset = 1;  // how much of the track must be covered to hide the whole word, from 0 to 1

  void MeasureTrack();
  void Cover(bool covered);
  void FinishMove();
};
