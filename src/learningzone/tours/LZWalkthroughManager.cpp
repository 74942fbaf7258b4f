#include "learningzone/tours/LZWalkthroughManager.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "learningzone/path/NodeMotions.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LZWalkthroughManager)

static constexpr int ageWithoutPassword = 12;

void LZWalkthroughManager::Start() {
  const int product = BuildSettings::Instance->productId;
  const bool needsAdult = CurrentStateManager::GetActualAge() <= ageWithoutPassword;
  std::string aboutAssignments = Terms::WalkthoughAddAnAssignmnet();
  if (needsAdult) aboutAssignments += " " + Terms::WalkthoughAddAnExtraPassword();

  if (mainMenuDrawer) mainMenuDrawer->SetAsFirstSibling();
  Page1Text->SetText(Format(Terms::WalkthroughWelcome(), SubjectName(product)));
  Page2Text->SetText(Terms::WalkthroughLearningZone());
  Page3Text->SetText(aboutAssignments);
  Page4Text->SetText(Terms::WalkthoughMyTarget());
  Page5Text->SetText(product == Constants::TABLES ? Terms::WalkthoughMenuStarsKT() : Terms::WalkthoughMenuStars());
  nextButton->button->onClick.Add(this, [this] {
    const bool isLast = horizontalScrollSnap->Page() + 1 == int(horizontalScrollSnap->Pages().size());
    if (isLast) closeWalkthrough();
    else horizontalScrollSnap->Next();
  });
}

// Returns the part that each page explains. The first page only says hello.
std::vector<Ref<SceneObject>> LZWalkthroughManager::PartsOfPages() const {
  return {nullptr, learningZoneHeader, AddedExtraButton, targetTabButton, mainMenuDrawerButton};
}

void LZWalkthroughManager::PageChanged(int pageIndex) {
  const bool isLast = pageIndex + 1 == int(horizontalScrollSnap->Pages().size());
  nextButton->Initialise(isLast ? Terms::labelLetsGo() : Terms::labelNext(), CTAButton::ButtonIcon::None,
                         CTAButton::ButtonIcon::ArrowRight);
  HighlightOnly(PartsOfPages()[std::clamp(pageIndex, 0, 4)]);
}

// Makes a part pulse and shine while its page is shown. Stops all others.
void LZWalkthroughManager::HighlightOnly(const Ref<SceneObject>& part) {
  for (const Ref<SceneObject>& other : PartsOfPages()) {
    if (!other || other == part) continue;
    if (const auto pulse = other->Get<Pulse>()) {
      pulse->EndAnimation();
      Destroy(*pulse);  // a pulse only starts when it's created
    }
    if (const auto shine = other->Get<Shine>()) shine->SetEnabled(false);
    other->SetScale(1);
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
