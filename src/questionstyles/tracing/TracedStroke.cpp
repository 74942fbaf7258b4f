#include "questionstyles/tracing/TracedStroke.h"

#include "engine/drawing/pictures/Pixels.h"
#include "questionstyles/tracing/ExtractStrokePath.h"

COMPONENT(TracedStroke)

void TracedStroke::SetLetter(const Picture& picture, const SceneObject& word) {
  constexpr float pixelsOfAStep = 6;
  hidden = picture;
  pixelPath = ExtractStrokePath(picture, pixelsOfAStep);
  const Rect box = object->LocalRect();
  const Vec2 pixel(box.width / float(picture.Width()), box.height / float(picture.Height()));
  for (Vec2 point : pixelPath) positions.push_back(object->ConvertPointTo(word, box.Position() + point * pixel));
  matches.assign(positions.size(), false);
}

int TracedStroke::FirstUntracedPoint() const {
  const auto found = std::ranges::find(matches, false);
  return found == matches.end() ? -1 : int(found - matches.begin());
}

void TracedStroke::RevealUpTo(int point, float radius) {
  const float reach = radius * float(hidden.Width()) / object->Width() + 1;  // 1 more for the soft edge
  for (; revealed <= point; ++revealed) {
    const Vec2 middle = pixelPath[revealed];
    Reveal(int(middle.x - reach), int(middle.y - reach), int(middle.x + reach) + 1, int(middle.y + reach) + 1,
           [&](Vec2 pixel) { return Distance(pixel, middle) < reach; });
  }
}

void TracedStroke::RevealAll() {
  Reveal(0, 0, hidden.Width(), hidden.Height(), [](Vec2) { return true; });
}

// Shows the pixels in this area that `shouldReveal` accepts. They all get the same colour, so that the start and end
// markers can't be seen.
void TracedStroke::Reveal(int left, int bottom, int right, int top, const std::function<bool(Vec2)>& shouldReveal) {
  const int width = hidden.Width(), height = hidden.Height();
  if (!shown) {
    shown = Picture::Blank(hidden.name, width, height);
    shown.Shared()->neverDownscaled = true;
    complete->SetPicture(shown);
    complete->object->SetActive(true);
  }
  const std::vector<Color32>& from = hidden.Shared()->Rows();
  for (int y = std::max(bottom, 0); y < std::min(top, height); ++y) {
    for (int x = std::max(left, 0); x < std::min(right, width); ++x) {
      const uint8_t opacity = from[size_t(height - 1 - y) * width + x].a;
      if (opacity > 0 && shouldReveal(Vec2(x + 0.5f, y + 0.5f))) shown.SetPixel(x, y, {220, 6, 116, opacity});
    }
  }
  complete->MarkDirty();
}
