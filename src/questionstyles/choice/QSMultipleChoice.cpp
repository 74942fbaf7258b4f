#include "questionstyles/choice/QSMultipleChoice.h"

#include <algorithm>
#include <stdexcept>

#include "core/Constants.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSMultipleChoice, {"mc", [](const Question&) { return ThemeWithQuestionText(Terms::questionMC()); }},
               {"multiplechoice"})
using MCButton = QSMultipleChoice::MCButton;
COMPONENT(MCButton)

static std::vector<std::string> OptionsOf(const Question& question) {
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return QTemplate::SpellingOptions(question);
  std::vector<std::string> options;
  for (const std::string& field : {question.a, question.b, question.c, question.d}) {
    const bool isBlank = Chars::IsBlank(Chars::ReplaceAll(field, "|", ""));
    if (!isBlank) options.push_back(field);
  }
  return options;
}

void QSMultipleChoice::LoadQuestion(const Question& question) {
  for (const Ref<SceneObject>& child : object->Children()) child->SetActive(false);  // MakeButtons shows one grid again
  std::vector<std::string> options = OptionsOf(question);
  if (options.empty()) throw std::invalid_argument("there is no option");

  const Width width = TakeWidth(options);
  answer = options.front();
  Shuffle(options);
  MakeButtons(options, width);
}

// Chooses the width of the buttons. If the first option requests one, removes the request from the option.
QSMultipleChoice::Width QSMultipleChoice::TakeWidth(std::vector<std::string>& options) {
  // In spelling, the options are only words, and never ask for a width.
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return WidthForLengthOf(options);

  const bool hasPictures = std::ranges::any_of(options, [](const std::string& option) { return option.contains('#'); });
  const std::optional<Width> requestedWidth = TakeRequestedWidth(options.front());
  if (hasPictures) return Width::Regular;
  return requestedWidth ? *requestedWidth : WidthForLengthOf(options);
}

// Shortens "wide|Paris" to "Paris", and returns that width.
std::optional<QSMultipleChoice::Width> QSMultipleChoice::TakeRequestedWidth(std::string& firstOption) {
  static const Pattern regularMark(R"(\bregular\s*\|)");
  static const Pattern wideMark(R"(\bwide\s*\|)");
  static const Pattern widestMark(R"(\bwidest\s*\|)");
  static const Pattern textBeforeBar(R"(^.*\|)");
  const std::string text = firstOption;
  firstOption = textBeforeBar.Replace(text, "");
  if (regularMark.IsFoundIn(text)) return Width::Regular;
  if (widestMark.IsFoundIn(text)) return Width::Widest;
  if (wideMark.IsFoundIn(text)) return Width::Wide;
  return {};
}

QSMultipleChoice::Width QSMultipleChoice::WidthForLengthOf(const std::vector<std::string>& options) {
  const int maxRegularLength = QTemplate::IsAboutNumbers() ? 20 : 5;
  constexpr int maxWideLength = 60;

  int longest = 0;
  for (const std::string& option : options) longest = std::max(longest, Chars::Length(option));
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  if (longest > maxWideLength && !isSpelling) return Width::Widest;
  return longest > maxRegularLength ? Width::Wide : Width::Regular;
}

void QSMultipleChoice::MakeButtons(const std::vector<std::string>& options, Width width) {
  const bool arePictures = std::ranges::all_of(options, [](const std::string& option) { return option.contains('#'); });
  const bool isOneRow = arePictures && options.size() <= 3;
  const Ref<Grid> grid = GridFor(width);
  int columns = width == Width::Widest ? 1 : 2;
  if (isOneRow) {
    columns = int(options.size());
    grid->SetCellSize(columns == 3 ? threePictureCellSize : twoPictureCellSize);
  }

  grid->object->SetActive(true);
  AddButtons(*grid, options);
  ArrangeButtons(*grid, columns);
  Util::SetFontSizeToSmallestInChildren(*grid->object);

  const bool canBeStacked = columns == 2 && !isOneRow && options.size() <= 4;
  if (canBeStacked) SetUpStackedLayout(grid);
}

Ref<Grid> QSMultipleChoice::GridFor(Width width) const {
  if (width == Width::Widest) return layoutWidest;
  if (width == Width::Wide) return layoutWide;
  return layout;
}

void QSMultipleChoice::AddButtons(Grid& grid, const std::vector<std::string>& options) {
  auto colours = BrandColor::tileColors;
  Shuffle(colours);
  for (size_t i = 0; i < options.size(); ++i) {
    const Ref<MCButton> button = Duplicate(buttonTemplate, grid.object.Get());
    button->object->name = "option" + std::to_string(i + 1);
    button->border->SetColor(colours[i % colours.size()]);
    LoadContent(*button->content, options[i]);
    button->parent = this;
    button->value = options[i];
  }
}

// In a narrow window, the buttons go below each other.
void QSMultipleChoice::SetUpStackedLayout(const Ref<Grid>& grid) {
  constexpr float gap = 40;
  const Vec2 buttonSize = grid->object->Child(0)->Size();
  const float height = (buttonSize.y + gap) * float(grid->object->ChildCount());
  stackedLayout->object->SetSize({buttonSize.x, height});
  stackedLayout->onChange = {this, [this, grid](bool isStacked) { ArrangeButtons(*grid, isStacked ? 1 : 2); }};
}

static void CentreThirdButton(SceneObject& buttonArea) {
  SceneObject& third = *buttonArea.Child(2);
  third.SetLocalPosition({buttonArea.LocalRect().Centre().x, third.LocalPosition().y});
}

// Without this, more than four buttons would cover the question.
static void ShrinkToFitButtons(SceneObject& buttonArea) {
  const SceneObject& first = *buttonArea.Child(0);
  const SceneObject& last = *buttonArea.Child(buttonArea.ChildCount() - 1);
  const float neededHeight = first.LocalPosition().y - last.LocalPosition().y + first.Height();
  buttonArea.SetScale(std::min(1.f, buttonArea.Height() / neededHeight));
}

void QSMultipleChoice::ArrangeButtons(Grid& grid, int columns) {
  SceneObject& buttonArea = *grid.object;
  grid.SetColumns(columns);
  grid.SetEnabled(true);
  LayoutNow(buttonArea);
  // Otherwise, a press would start a new layout, which would undo the button's new size and the position set below.
  grid.SetEnabled(false);

  const bool isThirdAlone = buttonArea.ChildCount() == 3 && columns == 2;
  if (isThirdAlone) CentreThirdButton(buttonArea);
  ShrinkToFitButtons(buttonArea);
}

// Returns true if the button should stay down, which it does after a right answer, and always in the placement test.
bool QSMultipleChoice::Submit(const std::string& value) {
  isSolved = value == answer;
  MarkAnswer(isSolved);
  if (ShouldShowMistake() && !answerChosen) answerChosen = value;
  return isSolved || InAssessment();
}

void QSMultipleChoice::MCButton::OnPointerUp(const PointerEvent& event) {
  const bool isStillThere = event.MayBeTap() || (event.hit && event.hit->IsInSubtreeOf(*object));
  if (!isStillThere) return SetPressed(false);  // the child has moved off the button to cancel
  const bool isAnswer = value == parent->answer;
  if (parent->isSolved) return SetPressed(isAnswer);  // only the right button stays down

  const bool staysDown = parent->Submit(value);
  if (staysDown) return;
  SetPressed(false);
  answerBox->ShowMistake();
}

// Moves the top edge only; the bottom edge stays in place.
void QSMultipleChoice::MCButton::SetPressed(bool pressed) {
  if (isPressed == pressed) return;
  isPressed = pressed;
  const float heightChange = pressed ? -6 : 6;
  object->SetSize(object->Size() + Vec2(0, heightChange));
  object->SetLocalPosition(object->LocalPosition() + Vec2(0, heightChange / 2));

  Edges offsets = fill->OffsetsFromAnchors();
  offsets.bottom += heightChange;
  fill->SetOffsetsFromAnchors(offsets);
  cover->SetActive(pressed);
}
