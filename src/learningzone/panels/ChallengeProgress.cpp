#include "learningzone/panels/ChallengeProgress.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "localisation/Terms.h"

COMPONENT(ChallengeProgress)

static Color CardColour(uint32_t englishColour, float saturation) {
  if (BuildSettings::IsCurrentProduct(Constants::ENGLISH)) return Color::Hex(englishColour);
  return BrandColor::SetSaturation(BrandColor::GetBackgroundColor(), saturation);
}

Color ChallengeProgress::HeaderBackgroundColor() { return CardColour(0xF5ECFF, 0.2f); }
Color ChallengeProgress::CardBackgroundColor() { return CardColour(0xDCBFFF, 0.7f); }
Color ChallengeProgress::CardDropShadowColor() { return CardColour(0x9747FF, 1); }

void ChallengeProgress::SetTheme() {
  headerBackground->SetColor(HeaderBackgroundColor());
  cardBackground->SetColor(CardBackgroundColor());
  cardBackground->object->Get<Shadow>()->SetColor(CardDropShadowColor());
}

void ChallengeProgress::UpdateAndShow(const std::string& challenge, const Json& challengeData, bool firstShow) {
  const bool isRegistered = challengeData.Get("registered", false);
  if (!isRegistered) {
    if (challenge == shownChallenge) object->SetActive(false);  // the card may show the other challenge
    return;
  }

  shownChallenge = challenge;
  object->SetActive(true);
  SetTheme();
  const bool isSpring = challenge == "SPRINGCHALLENGE";
  header->SetText(FirstToUpper(isSpring ? Terms::titleSpringChallenge() : Terms::titleSummerChallenge()));
  daysActiveProgressBar->UpdateProgress(challengeData.Get("currentStreak", 0), challengeData.Get("streakRequired", 0));
  starsEarnedProgressBar->UpdateProgress(challengeData.Get("starsEarned", 0), challengeData.Get("starsRequired", 0));

  const Ref<Shadow> shadow = cardBackground->object->Get<Shadow>();
  auto setShadowOpacity = [shadow](float opacity) { shadow->SetColor(CardDropShadowColor().WithAlpha(opacity)); };
  shadow->SetEnabled(firstShow);
  pulse.Stop();
  if (firstShow) pulse = Tweens::Number(*shadow, 1, 0, 1, setShadowOpacity).Loop(-1, true);
}
