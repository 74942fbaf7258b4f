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
  bool isTrue = Chars::Trim(Culture::Invariant().Upper(question.a)) == "TRUE";
  trueButton->onClick.Add(this, [this, isTrue] { Submit(*trueButton, isTrue, "True"); });
  falseButton->onClick.Add(this, [this, isTrue] { Submit(*falseButton, !isTrue, "False"); });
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

static void DisableInPressedState(Button& button) {
  constexpr float depth = 10;
  button.SetEnabled(false);  // otherwise, the button would pop up again
  SceneObject& face = *button.object->Find(button.object->name == "trueButton" ? "trueFace" : "falseFace");
  Edges offsets = face.OffsetsFromAnchors();
  offsets.bottom -= depth;
  face.SetOffsetsFromAnchors(offsets);
}

void QSTrueFalse::Submit(Button& button, bool isCorrect, const char* answer) {
  submitStatus = isCorrect ? 1 : -1;
  if (!isCorrect) answerChosen = answer;
  else
    for (const Ref<Button>& either : {trueButton, falseButton}) either->SetEnabled(false);  // ignore hasty taps
  if (isCorrect || InAssessment()) DisableInPressedState(button);
  else button.object->Get<AnswerBox>()->ShowMistake();
}
