#include "concepts/scrolling/around/ConceptTitleModal.h"

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

COMPONENT(ConceptTitleModal)

static std::string HeadingOfLesson(bool isHelpMenu) {
  if (isHelpMenu) return Terms::titleTakeAnotherLook();
  if (SceneParameters::exercise == ExerciseNames::addedExtra) return Terms::titleAssignmentLessonIntro();
  if (SceneParameters::exercise == ExerciseNames::powerUp) return Terms::titlePowerUpLessonIntro();
  return Terms::titleNewThisWeekLessonIntro();
}

void ConceptTitleModal::ShowPopup(const std::string& conceptTitle, const std::string& spokenTitle,
                                  Callback<> whenClosed, const Picture& iconOfExercise) {
  const bool isHelpMenu = ConceptConstants::ConceptManager()->isHelpMenu, hasIcon = iconOfExercise && !isHelpMenu;
  const auto colours =
      isHelpMenu ? BrandColor::TrickyQuestionsColors : BrandColor::GetExerciseColors(SceneParameters::exercise.Name());
  hideSequence.Complete();
  onClosed = whenClosed;
  border->SetColor(colours.primary);
  iconArea->SetColor(colours.secondary);
  iconArea->object->Get<Outline>()->SetColor(colours.primary);
  iconArea->object->SetActive(hasIcon);
  iconArea->object->SetScale(1);
  exerciseIcon->SetPicture(iconOfExercise);
  modal->SetAnchoredPosition({});
  Edges margin = layoutGroup->Margin();
  margin.top = hasIcon ? maxTopPadding : minTopPadding;
  layoutGroup->SetMargin(margin);

  ShowPopup({.title = HeadingOfLesson(isHelpMenu),
             .message = conceptTitle,
             .primaryLabel = isHelpMenu ? Terms::buttonSeeLesson() : Terms::buttonStartLesson(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, [this] { ClosePopup(); }},
             .keepOpenOnPress = true});
  titleSpeaker->content = Chars::IsBlank(spokenTitle) ? conceptTitle : spokenTitle;
  titleSpeaker->Play();
}

void ConceptTitleModal::ClosePopup(bool animate) {
  if (!object->ActiveSelf() || hideSequence.IsRunning()) return;
  onClosed.Call();
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  if (animate && iconArea->object->IsActive() && page.menuButton->IsActive())
    ShrinkInto(*page.menuButton, *page.menuButtonGlow);
  else ChoiceModal::ClosePopup(animate);
}

// The glow has its own animation because it lasts longer than the dialog, which mustn't block touches for so long.
void ConceptTitleModal::ShrinkInto(const SceneObject& menuButton, Graphic& glow) {
  Tweens::StopTweensOf(*modal);
  hideSequence = TweenSequence(this)
                     .Append(Tweens::ScaleTo(*iconArea->object, 0, scaleTime))
                     .Join(Tweens::FadeTo(*background, 0, fadeTime))
                     .Append(Tweens::ScaleTo(*modal, menuButton.Height() / modal->Height(), moveTime))
                     .Join(Tweens::MoveToCanvasPosition(*modal, menuButton.CanvasCentre(), moveTime))
                     .Then(this, [this] { object->SetActive(false); });
  glow.SetColor(border->GetColor().WithAlpha(0));
  TweenSequence(&glow)
      .Append(Tweens::FadeTo(glow, 1, glowTime))
      .Wait(glowTime)
      .Append(Tweens::FadeTo(glow, 0, glowTime));
}

void ConceptTitleModal::OnDisable() {
  ChoiceModal::OnDisable();
  hideSequence.Complete();
}
