#include "login/getstarted/QuestionLevelView.h"

#include <algorithm>
#include <array>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "engine/ui/Canvas.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(QuestionLevelButton)
COMPONENT(QuestionLevelView)

namespace question_level {

constexpr std::array<QuestionLevelView::ButtonColors, 6> colors = {{
    {Color::Hex(0x99EBFF), Color::Hex(0x008FB3), Color::Hex(0x003D4C)},
    {Color::Hex(0x9BEDBD), Color::Hex(0x04943E), Color::Hex(0x013F1B)},
    {Color::Hex(0xC9B1E5), Color::Hex(0x532B84), Color::Hex(0x241239)},
    {Color::Hex(0xFFCA99), Color::Hex(0xB35500), Color::Hex(0x4C2500)},
    {Color::Hex(0xFEE3A1), Color::Hex(0xB1820D), Color::Hex(0x4C3706)},
    {Color::Hex(0x99CEFE), Color::Hex(0x005DB1), Color::Hex(0x00284C)},
}};

std::string NameOf(int level) { return level < 1 ? "Early Years" : "Year " + std::to_string(level); }

Json YearGroupFallback() {
  Json groups = Json::Object();
  for (int level = 0; level <= 9; ++level) groups.Set(std::to_string(level), NameOf(level));
  return groups;
}

}  // namespace question_level

void QuestionLevelButton::Show(const std::string& text, const Colors& colors, Vec2 size) {
  label->SetText(text);
  label->SetColor(colors.text);
  fill->SetColor(colors.fill);
  border->SetColor(colors.border);
  object->SetSize(size);
  object->SetActive(true);
}

std::string QuestionLevelView::BackButtonText() const { return Terms::labelBack(); }

Json QuestionLevelView::GetYearGroups() {
  constexpr char document[] = "SampleQuestionsYearGroups";
  const int product = BuildSettings::Instance->productId;
  const bool hasDocument = Assets::Has(Assets::Kind::Text, Util::TuningDocumentName(document, product));
  if (!hasDocument) return Json::Object();

  const Json curricula = Util::LoadJsonAsObjectTree(document, product);
  const std::string country = CurrentStateManager::GetJsonProperty(StateKeys::countryCode, "eng");
  const Json groups = curricula[curricula.Has(country) ? country : "eng"];
  return groups.IsObject() ? groups : Json::Object();
}

// The last row takes all buttons for which the other rows have no room.
void QuestionLevelView::AddButton(size_t index, int level, const std::string& label) {
  using question_level::colors;
  const size_t rowIndex = std::min(index / buttonPerRow, gridRows.size() - 1);
  const auto button = Instantiate<QuestionLevelButton>(buttonTemplate, gridRows.at(rowIndex).Get());
  button->Level = level;
  button->Show(label, colors[index % colors.size()], buttonSize);
  button->object->Get<Button>()->onClick.Add(this, [this, level] { QuestionLevelButtonOnClick(level); });
  buttons.push_back(button);
}

void QuestionLevelView::Initialise() {
  using namespace question_level;
  SignUpView::Initialise();
  Json groups = GetYearGroups();
  if (groups.Size() == 0) groups = YearGroupFallback();

  for (const auto& [level, name] : groups.Members()) AddButton(buttons.size(), ParseInt(level), name.As<std::string>());

  // In a wide window, there's no room for the message below three rows of buttons.
  const bool isWide = Canvas::Aspect() >= 2;
  const bool hasThirdRow = buttons.size() > 2 * buttonPerRow;
  messageText->object->SetActive(!isWide || !hasThirdRow);
}

void QuestionLevelView::QuestionLevelButtonOnClick(int level) {
  StoredSettings::SetNumber("SampleQuestionsLevel", level);
  AnalyticsManager::LogEvent("sample_questions_level_selected", "level", question_level::NameOf(level));
  NextButtonOnClick();
}

void QuestionLevelView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  const Callback<>& onNext = SignUpManager::Instance->onNextButtonClicked;
  if (onNext) onNext.Call();
  else ShowNextViewIfRequired();
}
