// A picture, or a plain rectangle if it has none.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "engine/ui/HasPreferredSize.h"

enum class FillFrom { Left, Right, Bottom, Round };  // round: clockwise from the top

class Image : public Graphic, public HasPreferredSize {
 public:
  const Picture& GetPicture() const { return picture; }
  void SetPicture(const Picture& value);
  // Fits the picture into the middle of the rectangle in its own proportions, instead of stretching it.
  void SetKeepAspect(bool value);
  // Repeats the picture at its natural size, starting at the bottom left.
  void SetTiled(bool value);
  // Returns how much of the picture is visible, from 0 to 1.
  float Fill() const { return fill; }
  void SetFill(float fraction);
  // Only catches touches where the picture is at least this opaque. At 0, catches them everywhere.
  void SetMinTouchOpacity(float value) { minTouchOpacity = value; }
  // Makes the object the same size as the picture.
  void SetNaturalSize();
  Rect PictureRect() const;  // the area of the whole picture, in local units
  Vec2 PreferredSize() override { return picture ? picture.Size() : Vec2(); }

  void PopulateMesh(Mesh& mesh) override;
  Picture ShownPicture() const override { return picture; }
  std::optional<RoundedRect> FilledRoundedRect() const override;
  bool CatchesTouchAt(Vec2 local) const override;

  FIELDS(picture, keepAspect, tiled, fill, fillFrom, minTouchOpacity)
  ACTIONS(SetNaturalSize)

 private:
  Picture picture;
  bool keepAspect = false, tiled = false;
  float fill = 1, minTouchOpacity = 0;
  FillFrom fillFrom = FillFrom::Left;
};
