// The product's look of the path.
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "engine/drawing/graphics/Effects.h"
#include "learningzone/ILearningZone.h"
#include "localisation/SubjectName.h"
#include "state/document/CurrentStateManager.h"

// Members that a document doesn't name keep their defaults.
static LearningZoneTheme LoadLearningZoneTheme(int productId) {
  LearningZoneTheme theme;
  const std::string key = Util::TuningDocumentName("LearningZoneTheme", productId);
  if (!Assets::Has(Assets::Kind::Text, key)) return theme;
  const Json document = Json::Parse(Assets::LoadText(key).text);
  VisitMembers<LearningZoneTheme>([&](const char* name, auto member) {
    if (document.Has(name)) ReadFieldValue(document.Get(name, ""), theme.*member);
  });
  return theme;
}

void LearningZoneThemeManager::SetProductTheme() {
  const int product = BuildSettings::Instance->productId;
  if (product >= Constants::MATHS && product <= Constants::SPELL) currentTheme = LoadLearningZoneTheme(product);
}

void ILearningZone::SetLearningZoneTheme() {
  subjectText->SetText(SubjectName(BuildSettings::Instance->productId));
  loadingPicture->SetPicture(Assets::LoadPicture("characters/" + CurrentStateManager::GetProduct()));
  learningZoneThemeManager.SetProductTheme();
  ColourLines(learningZoneThemeManager.currentTheme);
  ColourBackground(learningZoneThemeManager.currentTheme);
}

void ILearningZone::ColourLines(const LearningZoneTheme& theme) {
  lineRenderer->SetWidth(theme.lineThickness);
  lineRenderer->SetColor(theme.lineColor);
  if (!theme.lineSprite.empty()) {
    lineRenderer->SetPicture(Assets::LoadPicture(theme.lineSprite));
    lineRenderer->SetPictureLength(theme.lineUVScaleY);
  }
  if (theme.enableLineGradient) {
    lineRenderer->SetColor({1, 1, 1, 1});
    lineRenderer->object->GetOrAdd<Gradient>()->SetColors(theme.lineGradientColor1, theme.lineGradientColor2);
  }
  if (theme.enableLineShine) lineRenderer->object->GetOrAdd<Shine>();

  // Each dotted line is a copy of this one.
  Line& dots = *dashedLineRendererSceneObject->Get<Line>();
  dots.SetWidth(theme.dashedLineThickness);
  dots.SetColor(theme.dashedLineColor);
  dots.SetPattern(0, theme.dashedLineUVScaleY);
}

void ILearningZone::ColourBackground(const LearningZoneTheme& theme) {
  if (theme.enableBackgroundGradient) {
    backgroundLayer->SetColor({1, 1, 1, 1});
    backgroundLayer->object->GetOrAdd<Gradient>()->SetColors(theme.backgroundGradientColor1,
                                                             theme.backgroundGradientColor2);
  }
  if (theme.enableBackgroundImage) {
    backgroundLayer->SetColor({1, 1, 1, 1});
    backgroundLayer->SetPicture(Assets::LoadPicture(theme.backgroundSprite));
    backgroundLayer->SetTiled(true);
  }
  if (!theme.showAnimatedBackground || backgroundAnimation) return;
  const bool isOdd = BuildSettings::Instance->productId % 2 == 1;
  if (Template animation =
          Assets::LoadTemplate(isOdd ? "learningzone/BackgroundMaths" : "learningzone/BackgroundEnglish")) {
    backgroundAnimation = Instantiate(animation, backgroundLayer->object.Get());
  }
}
