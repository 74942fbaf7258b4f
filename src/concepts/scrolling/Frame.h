// Holds elements: a column of a layout, an option, a tile or a cell. A kind that takes the finger derives from it and
// from the pointer handlers that it needs.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/Graphic.h"

class Layout;

class Frame : public Component {
 public:
  // What its elements need to know of it. In a template: role="TableCell".
  enum class Role { Plain, Option, JoiningTile, SortingTile, SortingTitle, TableCell };

  CDFrame record;  // there before its elements are
  Role role = Role::Plain;
  Optional<Graphic> fill;
  std::vector<Ref<Element>> content;

  virtual void AddElement(Element& element) { content.push_back(&element); }
  virtual bool UserCanSelectCells() const { return false; }
  // A press or tap that one of its elements, or a speaker, has caught.
  virtual void PassPress(const PointerEvent& event) {}
  virtual void PassClick(const PointerEvent& event) {}

  Ref<Layout> Parent() const;
  bool IsJoiningFrame() const { return role == Role::JoiningTile; }
  float Width() const { return object->Width(); }
  float Height() const { return object->Height(); }
  // Of its largest elements, by their records where these say it.
  Vec2 GetSizeOfLargestElement(Vec2 least) const;

  // For an option or tile, in its layout's SetUpProperties: its elements draw themselves once, and leave the finger to
  // it.
  void TakeOverInput();
  void PlayTTS();  // reads its first text aloud
  void Clear();

  FIELDS(role, fill)
};
