// A picture, or a plain rectangle while it has none.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "engine/ui/HasPreferredSize.h"

enum class FillFrom { Left, Right, Bottom, Round };  // round: clockwise from the top

class Image : public Graphic, public HasPreferredSize {
 public:
  const Picture& GetPicture() const { return picture; }
  void SetPicture(const Picture& value);
  // Centred in the rectangle in its own proportions, not stretched.
  void SetKeepAspect(bool value);
  // Repeated in its natural size, from the bottom left.
  void SetTiled(bool value);
  // Shows a part, from 0 to 1.
  float Fill() const { return fill; }
  void SetFill(float part);
  // Only where the picture's opacity reaches this, touches are caught. 0: everywhere.
  void SetTouchOpacity(float value) { touchOpacity = value; }
  // Makes the object as large as the picture.
  void SetNaturalSize();
  Rect PictureRect() const;  // where the whole picture lies, in local units
  Vec2 PreferredSize() override { return picture ? picture.Size() : Vec2(); }

  void PopulateMesh(Mesh& mesh) override;
  Picture ShownPicture() const override { return picture; }
  std::optional<RoundBox> FilledBox() const override;
  bool Catches(Vec2 local) const override;

  FIELDS(picture, keepAspect, tiled, fill, fillFrom, touchOpacity)
  ACTIONS(SetNaturalSize)

 private:
  Picture picture;
  bool keepAspect = false, tiled = false;
  float fill = 1, touchOpacity = 0;
  FillFrom fillFrom = FillFrom::Left;
};
