#include "engine/drawing/graphics/GreyOut.h"

#include "engine/drawing/Renderer.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Layouts.h"

COMPONENT(GreyOut)
ATTRIBUTE(greyOut, "GreyOut")

Tween GreyOut::TweenFactorTo(float goal, float seconds) {
  return Tweens::ValueTo<float>(
      *this, [this] { return greyOut; }, [this](float value) { SetFactor(value); }, goal, seconds);
}

// Draws the grey picture, darkened, then adds the rest of the original colours as light. Drawing one picture over the
// other instead would make translucent parts more opaque.
bool GreyOut::TryDrawInstead(Renderer& renderer, Graphic& graphic) {
  if (greyOut <= 0 || !dynamic_cast<Image*>(&graphic)) return false;
  const Picture picture = graphic.ShownPicture();
  Picture greyPicture;
  if (picture) greyPicture = Picture("", picture.Shared()->CachedGreyscaleCopy());
  Mesh greyMesh = graphic.CurrentMesh();
  for (Vertex& vertex : greyMesh.vertices) vertex.color = ToGreyscale(vertex.color);

  renderer.Draw(greyMesh, {greyOut, greyOut, greyOut, 1}, greyPicture);
  renderer.DrawAdditive(graphic.CurrentMesh(), {1, 1, 1, 1 - greyOut}, picture);
  return true;
}
