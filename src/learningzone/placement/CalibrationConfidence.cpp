#include "learningzone/placement/CalibrationConfidence.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/storage/StoredSettings.h"
#include "learningzone/ILearningZone.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"

COMPONENT(CalibrationConfidence)

void CalibrationConfidence::Awake() {
  for (size_t i = 0; i < segments.size(); ++i) {
    segments[i]->button->onClick.Add(this, [=, this] { SetCalibrationDifficulty(int(i)); });
    segments[i]->onPointerEnter.Add(this, [=, this] { UpdateHoverArrow(segments[i]); });
    segments[i]->onPointerExit.Add(this, [this] { hoverArrow->SetActive(false); });
  }
}

static std::string SubjectInSentence() {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  switch (BuildSettings::Instance->productId) {
    case Constants::SPELL: return culture.Lower(Terms::labelSpelling());
    case Constants::ENGLISH: return Terms::labelEnglish();
    default: return culture.Lower(Terms::labelMaths());
  }
}

void CalibrationConfidence::Show() {
  HighlightSegment(nullptr);
  selectionArrow->SetActive(false);
  hoverArrow->SetActive(false);
  auto start = [this] {
    AnalyticsManager::LogEvent("baseline_confidence_set");
    object->GetInParents<ILearningZone>()->StartCalibration();
  };
  ShowPopup({.title = Format(Terms::labelHowConfidentAreYouInX(), SubjectInSentence()),
             .primaryLabel = Terms::titleStartBaseline(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, start}});
  primaryButton->SetInteractable(false);
  AnalyticsManager::LogEvent("baseline_confidence_open");
}

static void PointAt(SceneObject& arrow, const SceneObject& segment) {
  const float x = arrow.Parent()->CanvasToLocal(segment.Position()).x;
  arrow.SetLocalPosition({x, arrow.LocalPosition().y});
  arrow.SetActive(true);
}

void CalibrationConfidence::SetCalibrationDifficulty(int segmentIndex) {
  const int confidence = segmentIndex + 1;
  StoredSettings::SetNumber("CalibrationDifficulty", confidence);  // 5 means very confident, despite the name
  SceneParameters::navigatingFrom.clear();                         // the placement's scene keeps all other parameters

  const Ref<CTAButton>& segment = segments.at(size_t(segmentIndex));
  HighlightSegment(segment);
  hoverArrow->SetActive(false);
  PointAt(*selectionArrow, *segment->object);
  primaryButton->SetInteractable(true);
  AnalyticsManager::LogEvent("baseline_confidence_choice", "confidence", std::to_string(confidence));
}

void CalibrationConfidence::HighlightSegment(const Ref<CTAButton>& chosen) {
  using enum CTAButton::ButtonIcon;
  using enum CTAButton::ColourTheme;
  for (const Ref<CTAButton>& segment : segments) {
    const bool isChosen = segment == chosen;
    segment->Initialise(segment->label->GetText(), None, None, isChosen ? Blue : White, /*interactable=*/!isChosen);
  }
}

void CalibrationConfidence::UpdateHoverArrow(const Ref<CTAButton>& segment) {
  if (segment->Interactable()) PointAt(*hoverArrow, *segment->object);
}

void CalibrationConfidence::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("baseline_confidence_close_button");
}

void CalibrationConfidence::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("baseline_confidence_close_overlay");
}
