// A container for elements: a column of a layout, an option, a tile or a cell. Kinds that handle touches derive from
// this class and from the pointer handlers that they need.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/Graphic.h"

class Layout;

class Frame : public Component {
 public:
  // Tells the elements what kind of frame they are in. In a template: role="TableCell".
  enum class Role { Plain, Option, JoiningTile, SortingTile, SortingTitle, TableCell };

  CDFrame record;  // set before the elements are added
  Role role = Role::Plain;
  OptionalRef<Graphic> fill;
  std::vector<Ref<Element>> content;

  virtual void AddElement(Element& element) { content.push_back(&element); }
  virtual bool UserCanSelectCells() const { return false; }
  // Called when a speaker button or an element in the frame has received a press or tap that the frame should handle,
  // too.
  virtual void OnElementPressed(const PointerEvent& event) {}
  virtual void OnElementClicked(const PointerEvent& event) {}

  Ref<Layout> Parent() const;
  bool IsJoiningFrame() const { return role == Role::JoiningTile; }
  float Width() const { return object->Width(); }
  float Height() const { return object->Height(); }
  // Returns the largest width and the largest height among its elements. If a record has a size, uses that.
  Vec2 GetSizeOfLargestElement(Vec2 least) const;

  // Call this for each option or tile in the layout's SetUpProperties. Draws the elements once and disables them, so
  // that the frame gets the touches.
  void DisableElementInput();
  void PlayTTS();  // reads its first text aloud
  void Clear();

  FIELDS(role, fill)
};
