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
  const Ref<GestureRecogniser> pad = answerTemplate->object->Get<GestureRecogniser>();
  pad->LoadGestures();
  remainder->object->Get<GestureRecogniser>()->trainingSet = pad->trainingSet;
  ListenToHandwriting(remainder);
  canvas->onLineDrawn = {this, [this] { UpdateButtons(); }};
  PopulateEquation();

  remainderButton->object->SetActive(isDivision);
  remainder->object->Get<Button>()->onClick.Add(this, [this] { SelectAnswerTile(remainder->index); });
  remainder->SetEnabled(false);
  if (Stage::Size().x / Stage::Size().y > 1.7f) toolbar->SetWidth(toolbar->Width() + 100);
  numberPad->numberOverride = {this, [this](const std::string& key) { NumberpadButtonPressed(key); }};
  numberPad->backspaceOverride = {this, [this] { NumberpadButtonPressed("del"); }};
  numberPad->doneButton = doneButton->button;

  for (const Ref<Button>& toggle :
       {strikethroughButton, subscriptButton, superscriptButton, remainderButton->object->Get<Button>()})
    toggle->onClick.Add(this, [] { Input::IgnoreSecondTap(); });  // a double tap would switch it off again

  SetThickness(2);
  RefreshEquation(false);
}

void QSOperation::ReadFields(const Question& question) {
  const std::string product = Chars::Trim(Chars::ReplaceAll(question.a, "|HELP", ""));
  qOperand1 = Chars::Trim(question.b);
  qOperand2 = Chars::Trim(question.d);
  qOperator = Chars::ReplaceAll(Culture::Invariant().Lower(Chars::Trim(question.c)), "*", "x");
  for (const std::string& part : Chars::Split(product, "|"))
    if (!Chars::IsBlank(part)) answers.push_back(part);
  isDivision = qOperator == "/";
  if (isDivision && answers.size() > 1) remainderValue = ParseInt(Chars::Trim(answers.back()));

  static const Pattern sign("^[-+x/]$"), digit("[0-9]"), plain("^[ -~]+$");
  if (!sign.IsFoundIn(qOperator)) throw std::runtime_error("the sign must be one of + - x /");
  if (answers.empty() || !digit.IsFoundIn(Answer())) throw std::runtime_error("the answer has no digit");
  if (!plain.IsFoundIn(product) || !plain.IsFoundIn(qOperand1) || !plain.IsFoundIn(qOperand2))
    throw std::runtime_error("a number is missing, or has a character that no cell can show");
  if (remainderValue < 0 || std::ssize(std::to_string(remainderValue)) > remainder->charLimit)
    throw std::runtime_error("the remainder does not fit its cell");
  if ((product + qOperand1 + qOperand2).contains('.')) AlignDecimalPoints(product);
}

// Adds blanks on the right, so that the decimal points line up.
void QSOperation::AlignDecimalPoints(const std::string& answer) {
  auto placesOf = [](const std::string& text) { return text.contains('.') ? text.size() - text.rfind('.') - 1 : 0; };
  const bool alignsBoth = qOperator == "+" || qOperator == "-";
  const size_t places = std::max({placesOf(answer), placesOf(qOperand1), alignsBoth ? placesOf(qOperand2) : 0});
  auto addPrecision = [&](std::string& text) {
    if (!text.contains('.')) text += ".0";
    while (placesOf(text) < places) text += ' ';
  };
  addPrecision(qOperand1);
  if (alignsBoth) addPrecision(qOperand2);
}

void QSOperation::RefreshEquation(bool showRemainder) {
  std::erase(inputTiles, remainder);
  if (showRemainder) inputTiles.push_back(remainder);
  remainder->index = showRemainder ? int(inputTiles.size()) - 1 : -1;
  remainder->rowIndex = answerInputs.empty() ? 0 : answerInputs.front()->rowIndex;
  remainder->columnIndex = int(answerInputs.size());
  remainderRow->SetActive(showRemainder);

  if (showRemainder) {
    SelectAnswerTile(remainder->index);
  } else {
    remainder->object->Get<GestureRecogniser>()->Reset();
    SelectAnswerTile(selectedIndex < 0 || inputTiles.empty() ? -1 : selectedIndex % int(inputTiles.size()));
  }

  remainderButton->back->object->SetOffsetsFromAnchors({.bottom = showRemainder ? 4.f : 8.f});
  remainderButton->enabledBackColor = showRemainder ? remainderDownColour : remainderUpColour;
  remainderButton->SetEnabled(true);

  const SceneObject &digit = *answerInputs.front()->object, &sheet = *canvas->lineLayer;
  const Transform toDigit = digit.LocalToCanvas().Inverse() * sheet.LocalToCanvas();
  LayoutNow(*object);
  const Vec2 room = equationBounds->Size(), size = fullEquation->Size();
  fullEquation->SetScale(std::clamp(std::min(room.x / size.x, room.y / size.y), 0.f, 1.f));
  // The calculation has moved, so move the drawings with it, or a digit that was crossed out would no longer be.
  for (const Ref<Line>& line : canvas->lines) {
    std::vector<Vec2> points = line->Points();
    for (Vec2& point : points) point = digit.ConvertPointTo(sheet, toDigit.Point(point));
    line->SetPoints(points);
  }
  canvas->RemoveLinesOutside();
  UpdateButtons();
}
