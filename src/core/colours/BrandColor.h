// Brand colours by name, by product, by type of exercise, or by the names that content uses. For the colours of
// buttons, text and backgrounds, see Palette.h.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/KelvraCore.h"
#include "engine/values/Color.h"

// Values by name. They keep the order in which they are declared, because some screens show them in that order.
template <class T>
struct NamedList : std::vector<std::pair<std::string, T>> {
  using std::vector<std::pair<std::string, T>>::vector;

  const T* Find(std::string_view name) const {
    for (const auto& [key, value] : *this) {
      if (key == name) return &value;
    }
    return nullptr;
  }
  const T& At(std::string_view name) const {
    if (const T* value = Find(name)) return *value;
    throw std::out_of_range("There is no entry called " + std::string(name));
  }
};

namespace BrandColor {

constexpr Color32 Rgb(uint32_t rgb, uint8_t alpha = 255) {
  return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb), alpha};
}

// 1 keeps the colour, 0 gives white.
constexpr Color SetSaturation(const Color& color, float alpha) {
  return {1 - (1 - color.r) * alpha, 1 - (1 - color.g) * alpha, 1 - (1 - color.b) * alpha, color.a};
}
// 0 keeps the colour, 1 gives black.
constexpr Color SetShade(const Color& color, float alpha) {
  return {color.r * (1 - alpha), color.g * (1 - alpha), color.b * (1 - alpha), color.a};
}
constexpr Color SetAlpha(const Color& color, float alpha) { return color.WithAlpha(alpha); }
constexpr Color32 SetAlpha(const Color32& color, float alpha) {
  return {color.r, color.g, color.b, uint8_t(int(alpha * 255))};
}

// --- Base colours
inline constexpr Color DarkBlue{0, 0.521f, 0.992f};
inline constexpr Color EmergencyBlack{0.196f, 0.196f, 0.196f};
inline constexpr Color ErrorRed{0.863f, 0.216f, 0.216f};
inline constexpr Color Green{0.02f, 0.827f, 0.349f};
inline constexpr Color Grey{0.412f, 0.412f, 0.412f};
inline constexpr Color LightBlue{0, 0.8f, 1};
inline constexpr Color Orange{1, 0.478f, 0};
inline constexpr Color Purple{0.467f, 0.239f, 0.741f};
inline constexpr Color Red{0.988f, 0, 0.176f};
inline constexpr Color Yellow{0.992f, 0.725f, 0.07f};
inline constexpr Color Black{0.125f, 0.125f, 0.125f};
inline constexpr Color KelvraEnglishPurple{0.467f, 0.239f, 0.741f};
inline constexpr Color KelvraPrimaryGrey{0.333f, 0.333f, 0.333f};

inline constexpr Color32 CTABlue = Rgb(0x0072E4);
inline constexpr Color32 KelvraEnglishPurpleTint20 = Rgb(0xB980FF);
inline constexpr Color32 KelvraEnglishPurpleTint40 = Rgb(0xDCBFFF);
inline constexpr Color32 KelvraEnglishPurpleTint90 = Rgb(0xF5ECFF);
inline constexpr Color32 highlightBlue = Rgb(0xD6F2FF);
inline constexpr Color32 highlightOrange = Rgb(0xFFC4A3);
inline constexpr Color32 highlightUnderlineBlue = Rgb(0xA4E4FF);
inline constexpr Color32 highlightUnderlineOrange = Rgb(0xFF8744);
inline constexpr Color32 correctToastColor = Rgb(0x82E9AB);
inline constexpr Color32 neutralToastColor = Rgb(0xB3F0FF);
inline constexpr Color32 incorrectToastColor = Rgb(0xF1AFAF);

// --- Number lines
inline constexpr Color NumberLineBlack = Rgb(0x1B1B1B);
inline constexpr Color NumberLineDarkGreen = Rgb(0x04943E);
inline constexpr Color NumberLineDarkOrange = Rgb(0xFF5F00);
inline constexpr Color NumberLineGreen = Rgb(0x69E59B);
inline constexpr Color NumberLineGrey = Rgb(0xEEEEEE);
inline constexpr Color NumberLineLightPurple = Rgb(0xC9B1E5);
inline constexpr Color NumberLineOrange = Rgb(0xFF7100);
inline constexpr Color NumberLinePurple = Rgb(0x773DBD);
inline constexpr Color NumberLineTranslucentArrow = Rgb(0xFFFFFF, 128);
inline constexpr Color NumberLineTranslucentDarkGreen = Rgb(0x04943E, 120);
inline constexpr Color NumberLineTranslucentDarkOrange = Rgb(0xFF7A00, 120);
inline constexpr Color NumberLineTranslucentGreen = Rgb(0x69E59B, 120);
inline constexpr Color NumberLineTranslucentOrange = Rgb(0xFFAF66, 120);
inline constexpr Color NumberLineWhite = Rgb(0xFFFFFF);

// --- Number tiles: NumberTileOneLight, NumberTileOneLightInactive, NumberTileOneDark, NumberTileOneDarkInactive …
#define NUMBER_TILE(number, light, lightInactive, dark, darkInactive)              \
  inline constexpr Color32 NumberTile##number##Light = Rgb(light);                 \
  inline constexpr Color32 NumberTile##number##LightInactive = Rgb(lightInactive); \
  inline constexpr Color32 NumberTile##number##Dark = Rgb(dark);                   \
  inline constexpr Color32 NumberTile##number##DarkInactive = Rgb(darkInactive);
NUMBER_TILE(One, 0x69E59B, 0xCDF6DE, 0x025424, 0x50E08B)
NUMBER_TILE(Two, 0xB2DAFD, 0xCCE7FF, 0x00437F, 0x66B6FE)
NUMBER_TILE(Three, 0xAE8BD7, 0xE4D8F2, 0x30184C, 0xAE8BD7)
NUMBER_TILE(Four, 0xFFAF66, 0xFFE4CC, 0x663100, 0xFFAF66)
NUMBER_TILE(Five, 0xFDD671, 0xFFF2D0, 0x654A07, 0xFDD671)
NUMBER_TILE(Six, 0x66B6FE, 0xCCF5FF, 0x0C284C, 0x98EBFF)
NUMBER_TILE(Seven, 0xFAEB66, 0xFFF9CC, 0x665A00, 0xFFEC66)
NUMBER_TILE(Eight, 0x43D7FF, 0xCCF5FF, 0x0D3E4C, 0x66E0FF)
NUMBER_TILE(Nine, 0xF96681, 0xFECCD5, 0x4C000D, 0xFD6681)
NUMBER_TILE(Ten, 0xEA66AA, 0xCCE7FF, 0x420202, 0x81C2FE)
#undef NUMBER_TILE

// --- Joining and sorting: JoiningBorderOrange, JoiningFillOrange, SortingBorderOrange, SortingFillOrange …
#define JOINING_AND_SORTING(word, joiningBorder, joiningFill, sortingBorder, sortingFill) \
  inline constexpr Color32 JoiningBorder##word = Rgb(joiningBorder);                      \
  inline constexpr Color32 JoiningFill##word = Rgb(joiningFill);                          \
  inline constexpr Color32 SortingBorder##word = Rgb(sortingBorder);                      \
  inline constexpr Color32 SortingFill##word = Rgb(sortingFill);
JOINING_AND_SORTING(Orange, 0xFFA24D, 0xFFD7B3, 0xFFA71B, 0xFFF2E6)
JOINING_AND_SORTING(Yellow, 0xFECE5A, 0xFEEAB8, 0xFDC742, 0xFFF1D0)
JOINING_AND_SORTING(LightBlue, 0x4DDBFF, 0xB3F0FF, 0x4DDBFF, 0xCCF5FF)
JOINING_AND_SORTING(Magenta, 0xE74D9D, 0xF8CCE3, 0xE74D9D, 0xFBE5F1)
JOINING_AND_SORTING(Violet, 0xB980FF, 0xDCBFFF, 0xB980FF, 0xF5ECFF)
JOINING_AND_SORTING(Blue, 0x4DAAFE, 0xCCE7FF, 0x4DAAFE, 0xCCE7FF)
JOINING_AND_SORTING(Correct, 0x50E08B, 0xB4F2CD, 0x50E08B, 0xB4F2CD)
#undef JOINING_AND_SORTING
inline constexpr Color32 JoiningFillWhite = Rgb(0xFFFFFF), SortingFillWhite = Rgb(0xFFFFFF);
inline constexpr Color32 SortingBorderSelected = Rgb(0x0072E4);

// --- Bar models, ordering, word problems, speakers
inline constexpr Color32 BarModelBlue = Rgb(0x1A91FD);
inline constexpr Color32 BarModelLightBlue = Rgb(0x00CCFF);
inline constexpr Color32 BarModelGreen = Rgb(0x1ED76A);
inline constexpr Color32 BarModelPurple = Rgb(0x8550C4);
inline constexpr Color32 BarModelLightPurple = Rgb(0xC9B1E5);
inline constexpr Color32 BarModelOrange = Rgb(0xFF871A);
inline constexpr Color32 BarModelYellow = Rgb(0xFDC02B);
inline constexpr Color32 BarModelLightYellow = Rgb(0xFEE3A1);
inline constexpr Color32 OrderingSocketActive = Rgb(0x0085FD);
inline constexpr Color32 OrderingSocketInactive = Rgb(0xAAAAAA);
inline constexpr Color32 OrderingTileCorrect = Rgb(0xFDC742);
inline constexpr Color32 WordProblemMathsBlue = Rgb(0x66E0FF);
inline constexpr Color32 WordProblemEnglishPurple = Rgb(0xDCBFFF);
inline constexpr Color32 WordProblemSpellOrange = Rgb(0xFFAF66);
inline constexpr Color32 ActiveSpeakerColor = Rgb(0x1A91FD);
inline constexpr Color32 InactiveSpeakerColor = Rgb(0xCCCCCC);
inline constexpr Color32 MathsSpeakerColor = Rgb(0x66E0FF);
inline constexpr Color32 EnglishSpeakerColor = Rgb(0xDCBFE1);
inline constexpr Color32 SpellSpeakerColor = Rgb(0xE1AF66);

// --- Kinds of exercise
struct ExerciseColors {
  Color32 primary, secondary;
  constexpr bool operator==(const ExerciseColors&) const = default;
};
inline constexpr ExerciseColors AssessmentColors{Rgb(0xB980FF), Rgb(0xDCBFFF)};
inline constexpr ExerciseColors AssignmentsColors{Rgb(0xFD3357), Rgb(0xFE99AB)};
inline constexpr ExerciseColors LearnColors{Rgb(0x00CCFF), Rgb(0x66E0FF)};
inline constexpr ExerciseColors NewThisWeekColors{Rgb(0x05DD59), Rgb(0x69E59B)};
inline constexpr ExerciseColors NewWordsColors{Rgb(0x05DD59), Rgb(0x69E59B)};
inline constexpr ExerciseColors PowerUpColors{Rgb(0x00CCFF), Rgb(0x66E0FF)};
inline constexpr ExerciseColors ReviseColors{Rgb(0xFF7A00), Rgb(0xFFAF66)};
inline constexpr ExerciseColors SampleQuestionsColors{Rgb(0x0072E4), Rgb(0x4DAAFE)};
inline constexpr ExerciseColors TrickyQuestionsColors{Rgb(0xFDB913), Rgb(0xFED571)};
inline constexpr ExerciseColors XADayColors{Rgb(0xFF7A00), Rgb(0xFFAF66)};

// --- Lists
inline constexpr std::array<Color, 7> colorWheel = {Red, DarkBlue, LightBlue, Green, Yellow, Red, Grey};
inline constexpr std::array<Color, 6> tileColors = {SetSaturation(Red, 0.6f), DarkBlue, Purple, Orange, Yellow, Green};
// Each background colour goes with the main colour at the same index.
inline constexpr std::array<Color, 6> questionStyleBackgroundColours = {{{0.8f, 0.961f, 1},
                                                                         {0.902f, 0.984f, 0.933f},
                                                                         {0.945f, 0.914f, 0.973f},
                                                                         {1, 0.898f, 0.918f},
                                                                         {1, 0.945f, 0.816f},
                                                                         {1, 0.894f, 0.8f}}};
inline constexpr std::array<Color, 6> questionStyleMainColours = {{{0.4f, 0.878f, 1},
                                                                   {0.608f, 0.929f, 0.741f},
                                                                   {0.796f, 0.686f, 0.898f},
                                                                   {0.996f, 0.6f, 0.671f},
                                                                   {0.996f, 0.78f, 0.259f},
                                                                   {1, 0.584f, 0.2f}}};

// --- By name
extern const std::map<std::string, Color, std::less<>> explanationColors;  // "red", "red-0.4", "dark-red-0.2" …
extern const NamedList<Color> numberlineColors;
extern const NamedList<std::pair<Color, Color>> jigsawColours;  // the colours of the outline and of the pieces
extern const NamedList<Color> highlightColors, highlightUnderlineColors;
extern const std::map<std::string, ExerciseColors, std::less<>> exerciseColors;
// Returns white for an unknown type.
ExerciseColors GetExerciseColors(std::string_view exerciseType);

// --- By product
extern const std::map<int, Color32> appColours;
extern const std::map<int, std::array<Color32, 2>> appBackgroundGradients;      // light, full
extern const std::map<int, std::map<std::string, Color32>> pickerWheelColours;  // "light", "medium", "dark"
// Returns white for an unknown product.
Color GetBackgroundColor(int productId);
Color GetBackgroundColor();
// Returns the product's colour, lightened by `tint` percent. English only has three lighter colours, for up to 40, 80
// and 90 percent. Above 90, it returns the full colour.
Color GetProductTint(int tint, std::optional<int> productId = {});

}  // namespace BrandColor
