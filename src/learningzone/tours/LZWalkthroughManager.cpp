#include "learningzone/tours/LZWalkthroughManager.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "learningzone/path/NodeMotions.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LZWalkthroughManager)

static constexpr int ageWithoutPassword = 12;

void LZWalkthroughManager::Start() {
  const int product = BuildSettings::Instance->productId;
  const bool needsAdult = CurrentStateManager::GetActualAge() <= ageWithoutPassword;
  if (mainMenuDrawer) mainMenuDrawer->SetAsFirstSibling();
  Page1Text->SetText(Format(Terms::WalkthroughWelcome(), SubjectName(product)));
  Page2Text->SetText(Terms::WalkthroughLearningZone());
  Page3Text->SetText(Terms::WalkthoughAddAnAssignmnet() +
                     (needsAdult ? " " + Terms::WalkthoughAddAnExtraPassword() : ""));
  Page4Text->SetText(Terms::WalkthoughMyTarget());
  Page5Text->SetText(product == Constants::TABLES ? Terms::WalkthoughMenuStarsKT() : Terms::WalkthoughMenuStars());
  nextButton->button->onClick.Add(this, [this] {
    const bool isLast = horizontalScrollSnap->Page() + 1 == int(horizontalScrollSnap->Pages().size());
    isLast ? closeWalkthrough() : horizontalScrollSnap->Next();
  });
}

void LZWalkthroughManager::PageChanged(int pageIndex) {
  const bool isLast = pageIndex + 1 == int(horizontalScrollSnap->Pages().size());
  nextButton->Initialise(isLast ? Terms::labelLetsGo() : Terms::labelNext(), CTAButton::ButtonIcon::None,
                         CTAButton::ButtonIcon::ArrowRight);
  const Ref<SceneObject> parts[] = {nullptr, learningZoneHeader, AddedExtraButton, targetTabButton,
                                    mainMenuDrawerButton};
  HighlightOnly(parts[std::clamp(pageIndex, 0, 4)]);
}

// Makes a part pulse and shine while its page is shown. Stops all others.
void LZWalkthroughManager::HighlightOnly(const Ref<SceneObject>& part) {
  for (const Ref<SceneObject>& each : {Ref<SceneObject>(learningZoneHeader), Ref<SceneObject>(AddedExtraButton),
                                       Ref<SceneObject>(targetTabButton), Ref<SceneObject>(mainMenuDrawerButton)}) {
    if (!each || each == part) continue;
    if (auto pulse = each->Get<Pulse>()) pulse->EndAnimation(), Destroy(*pulse);
    if (auto shine = each->Get<Shine>()) shine->SetEnabled(false);
    each->SetScale(1);
  }
  if (!part) return;
  part->GetOrAdd<Pulse>();
  part->GetOrAdd<Shine>()->SetEnabled(true);
}

void LZWalkthroughManager::closeWalkthrough() {
  HighlightOnly(nullptr);
  object->SetActive(false);
  if (mainMenuDrawer) mainMenuDrawer->SetAsLastSibling();
}
