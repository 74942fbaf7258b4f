// One row of a scrolling lesson. It has its pivot at the top, and its template holds its frames.
//
// The page hands it its record and calls, in this order: Prepare, ElementFor for each element of each frame, CellAt for
// each cell of a table, and SetUpProperties. Start comes somewhere in between, too early for what needs the elements.
#pragma once

#include "concepts/scrolling/Frame.h"

class Layout : public Component, public HandlesPointerDown {
 public:
  CDLayout record;
  std::vector<Ref<Frame>> frames;  // in the order of the record's
  std::vector<Ref<Frame>> tableCellFrames;
  bool hasBeenAnsweredIncorrectly = false, markedCorrect = false;
  bool markedForUpdate = false;  // the glossary's words are marked anew in the next frame
  std::vector<std::string> glossaryMatches, appliedGlossaryMatches;

  // --- What a kind overrides
  // Takes its height, and lists its frames: all that its template holds.
  virtual void Prepare();
  // A new one of the record's kind, or none. A layout with an element of its own gives that.
  virtual Ref<Element> ElementFor(const CDElement& element, Frame& frame);
  virtual Ref<Frame> CellAt(int column, int row) { return {}; }  // none outside the table
  virtual void SetUpProperties() {}
  virtual void Grade() {}
  virtual void Reset() {}
  virtual bool Ungraded() const { return true; }
  virtual bool AllowReset() const { return false; }

  void Update() override;
  void OnPointerDown(const PointerEvent& event) override;

  const std::string& Type() const { return record.type; }
  bool IsMultipleChoice() const { return Type().starts_with("multipleChoice"); }
  bool UsesToolbox() const { return ConceptConstants::toolboxLayouts.Contains(Type()); }
  Ref<Layout> Question() const;  // the title right above it, if there is one
  int TaskCount() const;         // the stars that it gives
  float Height() const { return object->Height(); }
  void SetHeight(float height);  // 0 keeps that of the template
  ScrollingConceptManager& Page() const;

  void ApplyGlossaryTermsToLayout();
  void Clear();
};
