// A row of a scrolling lesson. Its pivot is at the top, and its template contains its frames.
//
// The page sets the record and then calls, in this order: SetUpFrames, CreateElement for each element of each frame,
// CellAt for each cell of a table, and SetUpProperties. Start is called somewhere in between, when elements may be
// missing.
#pragma once

#include "concepts/scrolling/Frame.h"

class Layout : public Component, public HandlesPointerDown {
 public:
  CDLayout record;
  std::vector<Ref<Frame>> frames;  // in the record's order
  std::vector<Ref<Frame>> tableCellFrames;
  bool hasBeenAnsweredIncorrectly = false, markedCorrect = false;
  bool markedForUpdate = false;                     // the next Update will mark the glossary terms again
  std::vector<std::string> glossaryMatches;         // the glossary terms that are in bold here
  std::vector<std::string> appliedGlossaryMatches;  // those that also have a toggle

  // --- Overridden by each kind
  // Sets the height, and fills `frames` with all the frames in the template.
  virtual void SetUpFrames();
  // Creates an element of the record's kind, or returns null if that's unknown. A layout that contains its own element
  // returns that instead.
  virtual Ref<Element> CreateElement(const CDElement& element, Frame& frame);
  virtual Ref<Frame> CellAt(int column, int row) { return {}; }  // null if there is no such cell
  virtual void SetUpProperties() {}
  virtual void Grade() {}
  virtual void Reset() {}
  virtual bool Ungraded() const { return true; }
  virtual bool AllowReset() const { return false; }

  void Update() override;
  void OnPointerDown(const PointerEvent& event) override;

  const std::string& Type() const { return record.type; }
  bool IsMultipleChoice() const { return Type().starts_with("multipleChoice"); }
  bool IsToolboxTask() const { return ConceptConstants::toolboxLayouts.Contains(Type()); }
  Ref<Layout> Question() const;  // returns the title right above it, if there is one
  int TaskCount() const;         // returns the number of stars that the child can earn here
  float Height() const { return object->Height(); }
  void SetHeight(float height);  // 0 keeps the template's height
  ScrollingConceptManager& Page() const;

  void ApplyGlossaryTermsToLayout();
  void Clear();
};
