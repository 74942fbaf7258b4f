#include <algorithm>
#include <cmath>

#include "concepts/scrolling/Frame.h"
#include "concepts/scrolling/Kinds.h"
#include "core/content/AssetManager.h"
#include "engine/drawing/graphics/Image.h"

// A picture in a lesson. It's never larger than its frame.
class CEImage : public Element {
 public:
  static constexpr float minSizeInTableCell = 60;
  Ref<Image> image;

  std::string Type() const override { return ConceptConstants::elementImage; }
  bool Ungraded() const override { return true; }
  void SetWidth(float width) override { object->SetWidth(Fitted(width, Parent()->Width())); }
  void SetHeight(float height) override { object->SetHeight(Fitted(height, Parent()->Height())); }

  void SetUpProperties() override {
    image->SetPicture(AssetManager::GetConceptSprite(record.imageName));
    image->SetKeepAspect(!record.freeAspect);
    image->SetColor(record.fillColor);
    image->object->SetActive(bool(image->GetPicture()));
  }

  FIELDS(image)

 private:
  float Fitted(float wanted, float available) const {
    const float least = IsInTableCell() ? minSizeInTableCell : minDimension;
    return std::max(std::nearbyint(std::min(wanted, available)), least);
  }
};
COMPONENT(CEImage)
ELEMENT_KIND("image", "concepts/CEImage")
