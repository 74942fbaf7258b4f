#include "questionstyles/choice/QSTrueFalse.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSTrueFalse, {"tf", ProductTheme}, {"t/f", ProductTheme})

namespace {
struct ContrastColours {
  Color background, button, lowerArea, buttonLabel;
};
constexpr float darkerPercentage = 0.75f;
const std::array<ContrastColours, 4> contrastColorCombo = {{
    {BrandColor::LightBlue, BrandColor::Purple, BrandColor::questionStyleBackgroundColours[0], Palette::surface},
    {BrandColor::Yellow, Color(0.992f, 0.4f, 0.506f), BrandColor::questionStyleBackgroundColours[4], Palette::text},
    {BrandColor::Orange, BrandColor::LightBlue, BrandColor::questionStyleBackgroundColours[5], Palette::text},
    {BrandColor::Purple, BrandColor::Orange, BrandColor::questionStyleBackgroundColours[2], Palette::text},
}};
}  // namespace

void QSTrueFalse::LoadQuestion(const Question& question) {
  ApplyRandomColours();
  const std::string answer = Chars::Trim(Culture::Invariant().Upper(question.a));
  const bool isTrue = answer == "TRUE";
  trueButton->onClick.Add(this, [this, isTrue] { Submit(/*isTrueChosen=*/true, /*isCorrect=*/isTrue); });
  falseButton->onClick.Add(this, [this, isTrue] { Submit(/*isTrueChosen=*/false, /*isCorrect=*/!isTrue); });
}

// Picks one of the colour schemes. The True button is filled with the scheme's colour. The False button is white with a
// ring in that colour, and a darker label, which is easier to read on white.
void QSTrueFalse::ApplyRandomColours() {
  const ContrastColours colours = GetRandomIndex(contrastColorCombo);
  ExerciseManager()->background->SetColor(colours.background);
  lowerArea->SetColor(colours.lowerArea);

  Color shade = colours.button * Color(darkerPercentage, darkerPercentage, darkerPercentage, 1);
  trueEdge->SetColor(shade);
  trueFace->SetColor(colours.button);
  trueLabel->SetColor(colours.buttonLabel);
  falseRing->SetColor(colours.button);
  falseLabel->SetColor(BrandColor::SetShade(colours.button, 0.4f));
  tick->SetColor(trueLabel->GetColor());
  cross->SetColor(falseLabel->GetColor());
}

static void DisableInPressedState(Button& button, SceneObject& face) {
  constexpr float depth = 10;
  button.SetEnabled(false);  // otherwise, the button would pop up again
  Edges offsets = face.OffsetsFromAnchors();
  offsets.bottom -= depth;
  face.SetOffsetsFromAnchors(offsets);
}

void QSTrueFalse::Submit(bool isTrueChosen, bool isCorrect) {
  MarkAnswer(isCorrect);
  if (isCorrect) {
    trueButton->SetEnabled(false);  // ignore hasty taps
    falseButton->SetEnabled(false);
  } else {
    answerChosen = isTrueChosen ? "True" : "False";
  }

  Button& button = isTrueChosen ? *trueButton : *falseButton;
  SceneObject& face = isTrueChosen ? *trueFace->object : *falseFace->object;
  const bool staysDown = isCorrect || InAssessment();
  if (staysDown) DisableInPressedState(button, face);
  else button.object->Get<AnswerBox>()->ShowMistake();
}
