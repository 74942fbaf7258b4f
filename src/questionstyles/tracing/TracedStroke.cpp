#include "questionstyles/tracing/TracedStroke.h"

#include "engine/drawing/pictures/Pixels.h"
#include "questionstyles/tracing/ExtractStrokePath.h"

COMPONENT(TracedStroke)

void TracedStroke::SetLetter(const Picture& picture, const SceneObject& word) {
  constexpr float pixelsPerStep = 6;
  hidden = picture;
  pixelPath = ExtractStrokePath(picture, pixelsPerStep);

  const Rect bounds = object->LocalRect();
  const Vec2 pixelSize(bounds.width / float(picture.Width()), bounds.height / float(picture.Height()));
  for (Vec2 point : pixelPath) {
    const Vec2 localPosition = bounds.Position() + point * pixelSize;
    positions.push_back(object->ConvertPointTo(word, localPosition));
  }
  matches.assign(positions.size(), false);
}

int TracedStroke::FirstUntracedPoint() const { return int(std::ranges::find(matches, false) - matches.begin()); }

void TracedStroke::RevealUpTo(int point, float radius) {
  const float radiusInPixels = radius * float(hidden.Width()) / object->Width() + 1;  // 1 more for the soft edge
  for (; revealed <= point; ++revealed) {
    const Vec2 centre = pixelPath[revealed];
    const int left = int(centre.x - radiusInPixels);
    const int bottom = int(centre.y - radiusInPixels);
    const int right = int(centre.x + radiusInPixels) + 1;
    const int top = int(centre.y + radiusInPixels) + 1;
    Reveal(left, bottom, right, top, [&](Vec2 pixel) { return Distance(pixel, centre) < radiusInPixels; });
  }
}

void TracedStroke::RevealAll() {
  Reveal(0, 0, hidden.Width(), hidden.Height(), [](Vec2) { return true; });
}

// Shows the pixels in this area that `shouldReveal` accepts. They all get the same colour, so that the start and end
// markers can't be seen.
void TracedStroke::Reveal(int left, int bottom, int right, int top, const std::function<bool(Vec2)>& shouldReveal) {
  constexpr Color32 pink = {220, 6, 116, 255};
  const int width = hidden.Width(), height = hidden.Height();
  if (!shown) {
    shown = Picture::Blank(hidden.name, width, height);
    shown.Shared()->neverDownscaled = true;
    complete->SetPicture(shown);
    complete->object->SetActive(true);
  }

  const std::vector<Color32>& hiddenPixels = hidden.Shared()->Rows();
  for (int y = std::max(bottom, 0); y < std::min(top, height); ++y) {
    const size_t row = height - 1 - y;  // the pixels begin with the top row
    for (int x = std::max(left, 0); x < std::min(right, width); ++x) {
      const uint8_t opacity = hiddenPixels[row * width + x].a;
      const Vec2 centre(x + 0.5f, y + 0.5f);
      if (opacity > 0 && shouldReveal(centre)) shown.SetPixel(x, y, {pink.r, pink.g, pink.b, opacity});
    }
  }
  complete->MarkDirty();
}
