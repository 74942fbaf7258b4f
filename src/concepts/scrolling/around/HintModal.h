// Shows the steps of a hint above the toolbox, two per page.
#pragma once

#include <span>

#include "concepts/scrolling/Element.h"
#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class HintModal : public Component {
 public:
  static constexpr int maxSegmentsPerPage = 2;

  Ref<SceneObject> contentArea, navigationRow;
  Ref<HintSpeaker> hintSpeaker;
  Ref<Button> nextPageButton, prevPageButton;
  Ref<Text> pageCount;
  Ref<TextGraphic> textStep;  // copied for each step
  Ref<Image> pictureStep;
  std::vector<HintStep> segments;
  int PageIndex = 0;

  int MaxPageIndex() const { return std::max<int>(segments.size() - 1, 0) / maxSegmentsPerPage; }
  // Also shows the hint, unless it has no steps.
  void LoadContent(std::vector<HintStep> content);
  void ChangePage(int offset);

  FIELDS(contentArea, navigationRow, hintSpeaker, nextPageButton, prevPageButton, pageCount, textStep, pictureStep)
  ACTIONS(ChangePage)

 private:
  void Refresh();
  std::span<const HintStep> StepsOfPage() const;
  void ShowSteps(std::span<const HintStep> steps);
  void UpdateNavigation();
  Task<void> AddPicture(std::string name);  // adds the image straight away, and shows it once it has loaded
};
