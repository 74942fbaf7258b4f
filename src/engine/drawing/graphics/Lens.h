// A magnifying glass: the circle within its rectangle shows what is drawn before it, enlarged about its middle. That
// is drawn a second time, so text and vector pictures stay sharp. Its children and all that follows lie on top of it.
//
//   <lens name="lens" size="420 420" zoom="2" outline="12 ink" shadow="card"/>
#pragma once

#include "engine/drawing/graphics/Graphic.h"

class Lens : public Graphic {
 public:
  float Zoom() const { return zoom; }
  void SetZoom(float value) { Change(zoom, value); }

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundBox> FilledBox() const override;
  bool Catches(Vec2 local) const override;
  FIELDS(zoom)

 private:
  float zoom = 2;
};
