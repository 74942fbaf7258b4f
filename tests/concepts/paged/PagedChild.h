// What a child can do on the page of a paged lesson. Elements are found by name: "Box2", "Jigsaw1".
#pragma once

#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/elements/ACUIJigsaw.h"
#include "driver/Hand.h"

class PagedChild {
 public:
  PagedChild(Hand& app, Ref<PagedConceptManager> lesson) : app(app), lesson(std::move(lesson)) {}

  Ref<SceneObject> Element(const std::string& name) const { return lesson->currentPage->Find(name); }
  void Touch(const std::string& name);  // taps its middle, even if something else covers it
  void Pick(const std::string& wheel, const std::string& option);
  void Link(const std::string& from, const std::string& to);
  void TapTile(const std::string& numberline, const std::string& number);
  Ref<ACUIJigsaw> FreePiece(const std::string& jigsaw, const std::string& label) const;
  void Drop(const Ref<ACUIJigsaw>& piece, float x);  // drops the piece onto its row, with its left edge at x

 private:
  Hand& app;
  Ref<PagedConceptManager> lesson;

  void ScrollPickerTo(const SceneObject& row);
};
