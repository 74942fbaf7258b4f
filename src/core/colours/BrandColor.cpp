#include "core/colours/BrandColor.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "core/Constants.h"

namespace BrandColor {

static std::map<std::string, Color, std::less<>> MakeExplanationColors() {
  std::map<std::string, Color, std::less<>> colors = {{"", Black},
                                                      {"black", Black},
                                                      {"clear", {0, 0, 0, 0}},
                                                      {"white", {1, 1, 1, 1}},
                                                      {"pink", SetSaturation(Red, 0.6f)},
                                                      {"turquoise", SetSaturation(DarkBlue, 0.6f)}};
  const std::pair<const char*, Color> bases[] = {{"aqua", LightBlue}, {"blue", DarkBlue}, {"green", Green},
                                                 {"grey", Grey},      {"orange", Orange}, {"purple", Purple},
                                                 {"red", Red},        {"yellow", Yellow}};
  for (const auto& [name, base] : bases) {
    colors[name] = base;
    for (float factor : {0.8f, 0.6f, 0.4f, 0.2f, 0.1f}) {
      colors[fmt::format("{}-{:.1f}", name, factor)] = SetSaturation(base, factor);
      colors[fmt::format("dark-{}-{:.1f}", name, factor)] = SetShade(base, factor);
    }
  }
  return colors;
}

const std::map<std::string, Color, std::less<>> explanationColors = MakeExplanationColors();

const NamedList<Color> numberlineColors = {{"red", SetSaturation(Red, 0.4f)},
                                           {"blue", SetSaturation(DarkBlue, 0.4f)},
                                           {"yellow", SetSaturation(Yellow, 0.8f)}};

const NamedList<std::pair<Color, Color>> jigsawColours = {{"red", {SetSaturation(Red, 0.6f), SetSaturation(Red, 0.1f)}},
                                                          {"blue", {DarkBlue, SetSaturation(DarkBlue, 0.1f)}},
                                                          {"yellow", {Yellow, SetSaturation(Yellow, 0.2f)}},
                                                          {"green", {Green, SetSaturation(Green, 0.1f)}},
                                                          {"purple", {Purple, SetSaturation(Purple, 0.1f)}},
                                                          {"orange", {Orange, SetSaturation(Orange, 0.1f)}}};

const NamedList<Color> highlightColors = {{"blue", highlightBlue}, {"orange", highlightOrange}};
const NamedList<Color> highlightUnderlineColors = {{"blue", highlightUnderlineBlue},
                                                   {"orange", highlightUnderlineOrange}};

const std::map<std::string, ExerciseColors, std::less<>> exerciseColors = {{"assessment", AssessmentColors},
                                                                           {"addedExtra", AssignmentsColors},
                                                                           {"addedExtraTest", AssignmentsColors},
                                                                           {"customAddedExtra", AssignmentsColors},
                                                                           {"customAddedExtraTest", AssignmentsColors},
                                                                           {"learn", LearnColors},
                                                                           {"newThisWeek", NewThisWeekColors},
                                                                           {"powerUp", PowerUpColors},
                                                                           {"sampleQuestions", SampleQuestionsColors},
                                                                           {"trickyQuestions", TrickyQuestionsColors},
                                                                           {"words", NewWordsColors},
                                                                           {"revise", ReviseColors},
                                                                           {"xADay", XADayColors}};

ExerciseColors GetExerciseColors(std::string_view exerciseType) {
  auto found = exerciseColors.find(exerciseType);
  return found == exerciseColors.end() ? ExerciseColors{Rgb(0xFFFFFF), Rgb(0xFFFFFF)} : found->second;
}

const std::map<int, Color32> appColours = {
    {1, Rgb(0x00CCFF)}, {2, Rgb(0x773DBD)}, {3, Rgb(0x05D359)}, {4, Rgb(0xFF7A00)}};

const std::map<int, std::array<Color32, 2>> appBackgroundGradients = {{1, {Rgb(0xE5FAFF), Rgb(0x00CCFF)}},
                                                                      {2, {Rgb(0xF1E9F8), Rgb(0x773DBD)}},
                                                                      {3, {Rgb(0xE6FBEE), Rgb(0x05D359)}},
                                                                      {4, {Rgb(0xFFF8E7), Rgb(0xFF7A00)}}};

const std::map<int, std::map<std::string, Color32>> pickerWheelColours = {
    {1, {{"light", Rgb(0xE6FAFF)}, {"medium", Rgb(0x9AEBFF)}, {"dark", Rgb(0x003D4C)}}},
    {2, {{"light", Rgb(0xF1ECF8)}, {"medium", Rgb(0xD6C5EB)}, {"dark", Rgb(0x30184C)}}},
    {3, {{"light", Rgb(0xE6FBEE)}, {"medium", Rgb(0xB4F3CD)}, {"dark", Rgb(0x023F1B)}}},
    {4, {{"light", Rgb(0xFFF2E6)}, {"medium", Rgb(0xFFD7B3)}, {"dark", Rgb(0x4C2500)}}}};

Color GetBackgroundColor(int productId) {
  switch (productId) {
    case Constants::MATHS: return LightBlue;
    case Constants::ENGLISH: return Purple;
    case Constants::TABLES: return Green;
    case Constants::SPELL: return Orange;
    default: return {1, 1, 1, 1};
  }
}

Color GetBackgroundColor() { return GetBackgroundColor(BuildSettings::Instance->productId); }

// English has three lighter colours instead of a scale. The numbers in their names don't match these percentages.
static Color EnglishTint(int percent) {
  if (percent <= 40) return KelvraEnglishPurpleTint20;
  if (percent <= 80) return KelvraEnglishPurpleTint40;
  if (percent <= 90) return KelvraEnglishPurpleTint90;
  return KelvraEnglishPurple;
}

Color GetProductTint(int tint, std::optional<int> productId) {
  const int product = productId.value_or(BuildSettings::Instance->productId);
  const int percent = std::clamp(tint, 0, 100);
  if (product == Constants::ENGLISH) return EnglishTint(percent);

  // From the full colour at 0 to white at 100.
  const float roundedFraction = std::nearbyint(percent / 10.f) / 10;
  return SetSaturation(GetBackgroundColor(product), 1 - roundedFraction);
}

}  // namespace BrandColor
