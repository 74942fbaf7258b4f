#include "questionstyles/operation/QSOperation.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"

QUESTION_STYLE(QSOperation, {"operation", [](const Question&) {
                               return QuestionTheme{.background = BrandColor::SetSaturation(BrandColor::Purple, 0.05f)};
                             }})

void QSOperation::LoadQuestion(const Question& question) {
  ReadFields(question);

  // The child can write the remainder by hand, too.
  const Ref<GestureRecogniser> pad = answerTemplate->object->Get<GestureRecogniser>();
  pad->LoadGestures();
  remainder->object->Get<GestureRecogniser>()->trainingSet = pad->trainingSet;
  ListenToHandwriting(remainder);
  canvas->onLineDrawn = {this, [this] { UpdateButtons(); }};

  PopulateEquation();
  remainderButton->object->SetActive(isDivision);
  remainder->object->Get<Button>()->onClick.Add(this, [this] { SelectAnswerTile(remainder->index); });
  remainder->SetEnabled(false);  // strokes that start here are handwriting, as in the answer cells

  SetUpToolbar();
  SetThickness(penThickness);
  RefreshEquation(/*showRemainder=*/false);
}

void QSOperation::SetUpToolbar() {
  constexpr float minWideAspectRatio = 1.7f, extraWidth = 100;
  const bool isWideScreen = Stage::Size().x / Stage::Size().y > minWideAspectRatio;
  if (isWideScreen) toolbar->SetWidth(toolbar->Width() + extraWidth);  // on others, the sheet needs the room

  numberPad->numberOverride = {this, [this](const std::string& key) { NumberpadButtonPressed(key); }};
  numberPad->backspaceOverride = {this, [this] { NumberpadButtonPressed("del"); }};
  numberPad->doneButton = doneButton->button;

  const Ref<Button> remainderToggle = remainderButton->object->Get<Button>();
  for (const Ref<Button>& toggle : {strikethroughButton, subscriptButton, superscriptButton, remainderToggle}) {
    toggle->onClick.Add(this, [] { Input::IgnoreSecondTap(); });  // a double tap would switch it off again
  }
}

void QSOperation::ReadFields(const Question& question) {
  // Some answers have the mark "|HELP", which isn't a number.
  const std::string answerField = Chars::Trim(Chars::ReplaceAll(question.a, "|HELP", ""));
  const std::string sign = Culture::Invariant().Lower(Chars::Trim(question.c));
  qOperand1 = Chars::Trim(question.b);
  qOperand2 = Chars::Trim(question.d);
  qOperator = Chars::ReplaceAll(sign, "*", "x");

  for (const std::string& number : Chars::Split(answerField, "|")) {
    if (!Chars::IsBlank(number)) answers.push_back(number);
  }
  isDivision = qOperator == "/";
  if (isDivision && answers.size() > 1) remainderValue = ParseInt(Chars::Trim(answers.back()));

  CheckFields(answerField);
  const bool hasDecimals = (answerField + qOperand1 + qOperand2).contains('.');
  if (hasDecimals) AlignDecimalPoints();
}

// Throws if the calculation can't be shown.
void QSOperation::CheckFields(const std::string& answerField) const {
  static const Pattern sign("^[-+x/]$");
  static const Pattern digit("[0-9]");
  static const Pattern plainText("^[ -~]+$");

  if (!sign.IsFoundIn(qOperator)) throw std::runtime_error("the sign must be one of + - x /");
  if (answers.empty() || !digit.IsFoundIn(Answer())) throw std::runtime_error("the answer has no digit");
  if (!plainText.IsFoundIn(answerField) || !plainText.IsFoundIn(qOperand1) || !plainText.IsFoundIn(qOperand2))
    throw std::runtime_error("a number is missing, or has a character that no cell can show");
  if (remainderValue < 0 || std::ssize(std::to_string(remainderValue)) > remainder->charLimit)
    throw std::runtime_error("the remainder does not fit its cell");
}

static size_t DecimalPlacesOf(const std::string& number) {
  const size_t point = number.rfind('.');
  return point == std::string::npos ? 0 : number.size() - point - 1;
}

static void PadToDecimalPlaces(std::string& number, size_t places) {
  if (!number.contains('.')) number += ".0";
  while (DecimalPlacesOf(number) < places) number += ' ';
}

// Adds blanks on the right, so that the decimal points line up. Only sums and differences have them below each other in
// both numbers. The answer needs no blanks, because authors write all its decimal places, as in 2.5 + 1.5 = 4.0.
void QSOperation::AlignDecimalPoints() {
  size_t places = std::max(DecimalPlacesOf(Answer()), DecimalPlacesOf(qOperand1));
  const bool alignsBoth = qOperator == "+" || qOperator == "-";
  if (alignsBoth) places = std::max(places, DecimalPlacesOf(qOperand2));
  PadToDecimalPlaces(qOperand1, places);
  if (alignsBoth) PadToDecimalPlaces(qOperand2, places);
}

// The button stays pressed while the remainder is shown.
void QSOperation::SetRemainderButtonPressed(bool isPressed) {
  remainderButton->back->object->SetOffsetsFromAnchors({.bottom = isPressed ? 4.f : 8.f});
  remainderButton->enabledBackColor = isPressed ? remainderDownColour : remainderUpColour;
  remainderButton->SetEnabled(true);  // shows the new colour
}

void QSOperation::RefreshEquation(bool showRemainder) {
  AddOrRemoveRemainder(showRemainder);
  if (showRemainder) {
    SelectAnswerTile(remainder->index);
  } else {
    remainder->object->Get<GestureRecogniser>()->Reset();
    const bool wasRemainderSelected = selectedIndex == std::ssize(inputTiles);  // it was the last cell
    if (wasRemainderSelected) SelectAnswerTile(0);
    else SelectAnswerTile(IsQuestionCellSelected() ? noCell : selectedIndex);
  }

  SetRemainderButtonPressed(showRemainder);
  FitCalculation();
  UpdateButtons();
}

void QSOperation::AddOrRemoveRemainder(bool isShown) {
  std::erase(inputTiles, remainder);
  if (isShown) inputTiles.push_back(remainder);
  remainder->index = isShown ? int(inputTiles.size()) - 1 : noCell;
  // For the arrow keys, the remainder is to the right of the answer's last digit.
  remainder->rowIndex = answerInputs.back()->rowIndex;
  remainder->columnIndex = answerInputs.back()->columnIndex + 1;
  remainderRow->SetActive(isShown);
}

// Scales the calculation to fit the screen, and the drawings with it.
void QSOperation::FitCalculation() {
  const SceneObject& digit = *answerInputs.front()->object;
  const Transform oldSheetToDigit = digit.LocalToCanvas().Inverse() * canvas->lineLayer->LocalToCanvas();

  LayoutNow(*object);
  const Vec2 available = equationBounds->Size();
  const Vec2 needed = fullEquation->Size();
  const float scale = std::min(available.x / needed.x, available.y / needed.y);
  fullEquation->SetScale(std::clamp(scale, 0.f, 1.f));
  KeepDrawingsAt(digit, oldSheetToDigit);
}

// Moves the drawings to where they were relative to this digit. Otherwise, a digit that was crossed out would no longer
// be. `sheetToDigit` converts their points to the digit's local space, as it was before the digit moved.
void QSOperation::KeepDrawingsAt(const SceneObject& digit, const Transform& sheetToDigit) {
  const SceneObject& sheet = *canvas->lineLayer;
  for (const Ref<Line>& line : canvas->lines) {
    std::vector<Vec2> points = line->Points();
    for (Vec2& point : points) point = digit.ConvertPointTo(sheet, sheetToDigit.Point(point));
    line->SetPoints(points);
  }
  canvas->RemoveLinesOutside();
}
