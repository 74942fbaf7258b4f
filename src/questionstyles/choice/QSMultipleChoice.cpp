#include "questionstyles/choice/QSMultipleChoice.h"

#include <algorithm>
#include <numeric>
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
  for (const std::string& text : {question.a, question.b, question.c, question.d})
    if (!Chars::IsBlank(Chars::ReplaceAll(text, "|", ""))) options.push_back(text);
  return options;
}

void QSMultipleChoice::LoadQuestion(const Question& question) {
  for (const Ref<SceneObject>& child : object->Children()) child->SetActive(false);
  std::vector<std::string> options = OptionsOf(question);
  if (options.empty()) throw std::invalid_argument("there is no option");
  Width width = ChooseButtonWidth(options);
  answer = options.front();
  Shuffle(options);
  MakeButtons(options, width);
}

QSMultipleChoice::Width QSMultipleChoice::ChooseButtonWidth(std::vector<std::string>& options) const {
  static const Pattern regularMark(R"(\bregular\s*\|\s*.*)"), wideMark(R"(\bwide\s*\|\s*.*)"),
      widestMark(R"(\bwidest\s*\|\s*.*)");
  int product = BuildSettings::Instance->productId;
  auto isLongerThan = [](int length) {
    return [length](const std::string& option, int) { return Chars::Length(option) > length; };
  };

  bool regular = false, wide = false, widest = false;
  if (product != Constants::SPELL) {
    std::string& first = options.front();
    regular = regularMark.IsFoundIn(first) ||
              Some(options, [](const std::string& option, int) { return option.contains('#'); });
    widest = !regular && widestMark.IsFoundIn(first);
    wide = !regular && !widest && wideMark.IsFoundIn(first);
    first = Pattern(R"(^.*\|)").Replace(first, "");
    widest |= !regular && !wide && Some(options, isLongerThan(60));
  }
  bool isNumbers = product % 2 == 1;
  wide |= !regular && Some(options, isLongerThan(isNumbers ? 20 : 5));
  return widest ? Width::Widest : wide ? Width::Wide : Width::Regular;
}

void QSMultipleChoice::MakeButtons(const std::vector<std::string>& options, Width width) {
  std::vector<size_t> colourOrder(BrandColor::tileColors.size());
  std::iota(colourOrder.begin(), colourOrder.end(), 0);
  Shuffle(colourOrder);

  Ref<Grid> grid = width == Width::Widest ? layoutWidest : width == Width::Wide ? layoutWide : layout;
  const auto isPicture = [](const std::string& option) { return option.contains('#'); };
  const bool isOneRow = options.size() <= 3 && std::ranges::all_of(options, isPicture);
  if (isOneRow) grid->SetCellSize(options.size() == 3 ? threePictureCellSize : twoPictureCellSize);
  grid->object->SetActive(true);
  for (size_t i = 0; i < options.size(); ++i) {
    Ref<MCButton> button = Duplicate(buttonTemplate, grid->object.Get());
    button->object->name = "option" + std::to_string(i + 1);
    button->border->SetColor(BrandColor::tileColors[colourOrder[i % colourOrder.size()]]);
    LoadContent(*button->content, options[i]);
    button->parent = this;
    button->value = options[i];
  }
  const int columns = isOneRow ? int(options.size()) : width == Width::Widest ? 1 : 2;
  ArrangeButtons(*grid, columns);
  Util::SetFontSizeToSmallestInChildren(*grid->object);
  if (columns != 2 || isOneRow || options.size() > 4) return;

  constexpr float gap = 40;
  const Vec2 button = grid->object->Child(0)->Size();
  stackedLayout->object->SetSize({button.x, (button.y + gap) * float(options.size())});
  stackedLayout->onChange = {this, [this, grid](bool isStacked) { ArrangeButtons(*grid, isStacked ? 1 : 2); }};
}

void QSMultipleChoice::ArrangeButtons(Grid& grid, int columns) {
  SceneObject& room = *grid.object;
  grid.SetColumns(columns);
  grid.SetEnabled(true);
  LayoutNow(room);
  grid.SetEnabled(false);  // otherwise, a button that shrinks when pressed would move the others
  if (room.ChildCount() == 3 && columns == 2) {
    SceneObject& third = *room.Child(2);
    third.SetLocalPosition({room.LocalRect().Centre().x, third.LocalPosition().y});
  }
  const SceneObject &first = *room.Child(0), &last = *room.Child(room.ChildCount() - 1);
  const float height = first.LocalPosition().y - last.LocalPosition().y + first.Height();
  room.SetScale(std::min(1.f, room.Height() / height));  // otherwise, more than four buttons would cover the question
}

void QSMultipleChoice::Submit(const std::string& value) {
  isSolved = value == answer;
  submitStatus = isSolved ? 1 : -1;
  if (submitStatus == -1 && !InAssessment() && !answerChosen) answerChosen = value;
}

void QSMultipleChoice::MCButton::OnPointerUp(const PointerEvent& event) {
  const bool isStillThere = event.MayBeTap() || (event.hit && event.hit->IsInSubtreeOf(*object));
  if (!isStillThere) return SetPressed(false);  // the child has moved off the button to cancel
  if (parent->isSolved) return SetPressed(value == parent->answer);
  parent->Submit(value);
  bool staysDown = parent->SubmitStatus() == 1 || parent->InAssessment();
  if (staysDown) return;
  SetPressed(false);
  answerBox->ShowMistake();
}

// Moves the top edge only; the bottom edge stays in place.
void QSMultipleChoice::MCButton::SetPressed(bool pressed) {
  if (std::exchange(isPressed, pressed) == pressed) return;
  const float depth = pressed ? 6 : -6;
  object->SetSize(object->Size() - Vec2(0, depth));
  object->SetLocalPosition(object->LocalPosition() - Vec2(0, depth / 2));
  Edges offsets = fill->OffsetsFromAnchors();
  offsets.bottom -= depth;
  fill->SetOffsetsFromAnchors(offsets);
  cover->SetActive(pressed);
}
