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
  const bool isHelpMenu = ConceptConstants::ConceptManager()->isHelpMenu;
  hideSequence.Complete();  // the dialog may still be shrinking from the last time
  onClosed = whenClosed;
  iconArea->object->SetScale(1);
  modal->SetAnchoredPosition({});
  Decorate(iconOfExercise);

  ShowPopup({.title = HeadingOfLesson(isHelpMenu),
             .message = conceptTitle,
             .primaryLabel = isHelpMenu ? Terms::buttonSeeLesson() : Terms::buttonStartLesson(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, [this] { ClosePopup(); }},
             .keepOpenOnPress = true});
  titleSpeaker->content = Chars::IsBlank(spokenTitle) ? conceptTitle : spokenTitle;
  titleSpeaker->Play();
}

// The help menu has its own colours, and never shows an icon.
void ConceptTitleModal::Decorate(const Picture& icon) {
  const bool isHelpMenu = ConceptConstants::ConceptManager()->isHelpMenu;
  const auto colours =
      isHelpMenu ? BrandColor::TrickyQuestionsColors : BrandColor::GetExerciseColors(SceneParameters::exercise.Name());
  border->SetColor(colours.primary);
  iconArea->SetColor(colours.secondary);
  iconArea->object->Get<Outline>()->SetColor(colours.primary);

  const bool hasIcon = icon && !isHelpMenu;
  iconArea->object->SetActive(hasIcon);
  exerciseIcon->SetPicture(icon);
  Edges margin = layoutGroup->Margin();
  margin.top = hasIcon ? maxTopPadding : minTopPadding;
  layoutGroup->SetMargin(margin);
}

void ConceptTitleModal::ClosePopup(bool animate) {
  const bool isClosing = hideSequence.IsRunning();
  if (!object->ActiveSelf() || isClosing) return;
  onClosed.Call();
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const bool shrinks = animate && iconArea->object->IsActive() && page.menuButton->IsActive();
  if (shrinks) ShrinkInto(*page.menuButton, *page.menuButtonGlow);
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
