#include "learningzone/ZoneTheme.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "engine/drawing/graphics/Effects.h"
#include "learningzone/ILearningZone.h"
#include "localisation/SubjectName.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ZoneTheme)

// Members that a document doesn't name keep their defaults.
static LearningZoneTheme LoadLearningZoneTheme(int productId) {
  LearningZoneTheme theme;
  const std::string key = Util::TuningDocumentName("LearningZoneTheme", productId);
  if (!Assets::Has(Assets::Kind::Text, key)) return theme;
  const Json document = Json::Parse(Assets::LoadText(key).text);
  VisitMembers<LearningZoneTheme>([&](const char* name, auto member) {
    if (document.Has(name)) ParseFieldValue(document.Get(name, ""), theme.*member);
  });
  return theme;
}

void LearningZoneThemeManager::SetProductTheme() {
  const int product = BuildSettings::Instance->productId;
  if (product >= Constants::MATHS && product <= Constants::SPELL) currentTheme = LoadLearningZoneTheme(product);
}

void ZoneTheme::Awake() {
  zone->learningPath->scrollView->onChange.Add(this, [this](Vec2 position) { MoveBackground(position.x); });
}

void ZoneTheme::SetLearningZoneTheme() {
  subjectText->SetText(SubjectName(BuildSettings::Instance->productId));
  loadingPicture->SetPicture(Assets::LoadPicture("characters/" + CurrentStateManager::GetProduct()));
  learningZoneThemeManager.SetProductTheme();
  ApplyThemeToLines(learningZoneThemeManager.currentTheme);
  ApplyThemeToBackground(learningZoneThemeManager.currentTheme);
}

void ZoneTheme::ApplyThemeToLines(const LearningZoneTheme& theme) {
  Line& line = *zone->learningPath->lineRenderer;
  line.SetWidth(theme.lineThickness);
  line.SetColor(theme.lineColor);
  if (!theme.lineSprite.empty()) {
    const float distanceBetweenPictures = theme.lineUVScaleY;
    line.SetPicture(Assets::LoadPicture(theme.lineSprite));
    line.SetPictureRepeatLength(distanceBetweenPictures);
  }
  if (theme.enableLineGradient) {
    line.SetColor({1, 1, 1, 1});
    line.object->GetOrAdd<Gradient>()->SetColors(theme.lineGradientColor1, theme.lineGradientColor2);
  }
  if (theme.enableLineShine) line.object->GetOrAdd<Shine>();

  // Each dotted line is a copy of this one.
  Line& dots = *zone->learningPath->dashedLineRendererSceneObject->Get<Line>();
  dots.SetWidth(theme.dashedLineThickness);
  dots.SetColor(theme.dashedLineColor);
  constexpr float dashLength = 0;  // a dash without a length is a dot
  const float distanceBetweenDots = theme.dashedLineUVScaleY;
  dots.SetDashPattern(dashLength, distanceBetweenDots);
}

void ZoneTheme::ApplyThemeToBackground(const LearningZoneTheme& theme) {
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
  if (theme.showAnimatedBackground && !backgroundAnimation) CreateBackgroundAnimation();
}

void ZoneTheme::CreateBackgroundAnimation() {
  const bool isAboutNumbers =
      BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::TABLES);
  const Template animation =
      Assets::LoadTemplate(isAboutNumbers ? "learningzone/BackgroundMaths" : "learningzone/BackgroundEnglish");
  if (animation) backgroundAnimation = Instantiate(animation, backgroundLayer->object.Get());
}

// Lets the background drift along with the path while it's scrolled. The drift doesn't depend on how far the path
// moves. It's always a fraction of a unit, which grows from 0 at the beginning of the path to 1 at its end.
void ZoneTheme::MoveBackground(float scrollPosition) {
  const bool isBetweenEnds = scrollPosition > 0 && scrollPosition < 1;
  if (!backgroundAnimation || !zone->learningPath->scrollView->CanScroll() || !isBetweenEnds) return;

  const bool isScrollingForward = scrollPosition > pastPositionForBackgroundAnimation;
  const float drift = isScrollingForward ? -scrollPosition : scrollPosition;
  backgroundAnimation->SetPosition(backgroundAnimation->Position() + Vec2(drift, 0));
  pastPositionForBackgroundAnimation = scrollPosition;
}
