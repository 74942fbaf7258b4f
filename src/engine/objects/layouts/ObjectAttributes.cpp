// The attributes that every object in a layout file has, such as `size`.
#include "engine/objects/layouts/LayoutBuilder.h"

template <class T>
static T ParseAttribute(std::string_view text) {
  T value{};
  ParseFieldValue(text, value);
  return value;
}

static void ApplyStretch(SceneObject& object, std::string_view margins) {
  object.SetAnchors({0, 0}, {1, 1});
  object.SetOffsetsFromAnchors(ParseAttribute<Edges>(margins));
}

// Without a size, "wide" means as wide as the parent.
static void ApplyDefaultSize(SceneObject& object, bool isWide, bool isHigh) {
  constexpr float defaultSize = 100;
  object.SetSizeDeltaImplicitly({isWide ? 0 : defaultSize, isHigh ? 0 : defaultSize});
}

static void ApplyAnchor(SceneObject& object, std::string_view words) {
  Vec2 min(0.5f, 0.5f);
  Vec2 max(0.5f, 0.5f);
  for (std::string_view word : SplitAtWhitespace(words)) {
    if (word == "left") min.x = max.x = 0;
    else if (word == "right") min.x = max.x = 1;
    else if (word == "bottom") min.y = max.y = 0;
    else if (word == "top") min.y = max.y = 1;
    else if (word == "wide") min.x = 0, max.x = 1;
    else if (word == "high") min.y = 0, max.y = 1;
    else if (word != "centre")
      throw ValueError("'" + std::string(word) + "' is not an anchor, such as left, top or wide");
  }
  object.SetAnchors(min, max);
  object.SetPivot((min + max) / 2);

  const bool hasSize = object.explicitSize != SceneObject::noExplicitSize;
  if (!hasSize) ApplyDefaultSize(object, /*isWide=*/min.x != max.x, /*isHigh=*/min.y != max.y);
}

bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value) {
  if (name == "size") object.SetSizeDelta(ParseAttribute<Vec2>(value));
  else if (name == "at") object.SetAnchoredPosition(ParseAttribute<Vec2>(value));
  else if (name == "pivot") object.SetPivot(ParseAttribute<Vec2>(value));
  else if (name == "angle") object.SetRotation(ParseAttribute<float>(value));
  else if (name == "scale") object.SetScale(ParseAttribute<Vec2>(value));
  else if (name == "active") object.SetActive(ParseAttribute<bool>(value));
  else if (name == "stretch") ApplyStretch(object, value);
  else if (name == "anchor") ApplyAnchor(object, value);
  else return false;
  return true;
}
