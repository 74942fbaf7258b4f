#include "games/sums/NumberGameIntro.h"

#include "flow/overlays/LoadingIndicator.h"
#include "games/shared/GameVisit.h"
#include "games/sums/Sums.h"
#include "localisation/Terms.h"
#include "state/document/DayAndSeason.h"

COMPONENT(NumberGameIntro)
COMPONENT(SumsIntro)

Task<void> NumberGameIntro::LoadUser() {
  co_await Util::DevelopmentInitialisation();
  UpdateLayout();
}

void NumberGameIntro::UpdateLayout() {
  backButton->onClick.Add(this, [] { GameVisit::LoadGamesMenu(); });
  if (LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  sceneLoaded = true;
}

void SumsIntro::UpdateLayout() {
  SetOperation(Sums::plus);
  NumberGameIntro::UpdateLayout();
}

void SumsIntro::SetOperation(const std::string& sign) {
  const std::pair<Ref<Button>, std::string> buttons[] = {
      {plusSign, Sums::plus}, {minusSign, Sums::minus}, {multiplySign, Sums::multiply}, {divideSign, Sums::divide}};
  for (const auto& [button, operation] : buttons) {
    const bool isChosen = operation == sign;
    button->object->Find("face/chosen")->SetActive(isChosen);
  }
  OnOperationChosen(sign);
}
