// The heading of a section, or an invisible break. Both end the section above them.
#pragma once

#include "concepts/scrolling/Layout.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class CLSection : public Layout {
 public:
  OptionalRef<Image> sectionIcon;
  OptionalRef<Text> label;

  bool IsBreak() const { return record.section == "break"; }
  void SetUpFrames() override;
  void ShowCharacter(const std::string& character);

  FIELDS(sectionIcon, label)
};
