// A magnifying glass: a circle that enlarges what was drawn before it. The lens draws all of that a second time, so
// text and vector pictures stay sharp. Its children, and everything after it, are drawn on top.
//
//   <lens name="lens" size="420 420" zoom="2" outline="12 ink" shadow="card"/>
#pragma once

#include "engine/drawing/graphics/Graphic.h"

class Lens : public Graphic {
 public:
  float Zoom() const { return zoom; }

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundedRect> FilledRoundedRect() const override;
  bool CatchesTouchAt(Vec2 local) const override;
  FIELDS(zoom)

 private:
  float zoom = 2;
};
