#include "questionstyles/StyleDriver.h"

#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "questionstyles/StylePlayer.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(StyleTestScreen)

void StyleTestScreen::Show(const Question& question) {
  questionData = question;
  const QuestionTheme theme = StyleTable::Find(question.StyleCode()).theme(question);
  SetQuestionText(theme.text.value_or(question.question));

  const bool isColourful = theme.productId != -1;
  questionBackground->SetActive(isColourful);
  answersBackground->SetActive(isColourful);
  if (isColourful) background->SetColor(BrandColor::GetBackgroundColor(theme.productId));
  if (theme.background) background->SetColor(*theme.background);
  if (isColourful || theme.whiteText) questionLabel->SetColor(Color(1, 1, 1, 1));
  if (theme.textColor) questionLabel->SetColor(*theme.textColor);
}

// A second part, which some styles show later, comes after a bar.
void StyleTestScreen::SetQuestionText(const std::string& text) {
  questionLabel->SetText(text.substr(0, text.find('|')));
}

StyleDriver::StyleDriver(Question question, const std::string& product, Window::Kind window, bool inAssessment)
    : ProductOfStyle{ScopedProductSettings(product)}, AppDriver("questionstyles/StyleTestScreen", window) {
  screen = Root()->Get<StyleTestScreen>();
  screen->inAssessment = inAssessment;
  question.question_type = question.StyleCode();
  screen->Show(question);

  const Template layout = StyleTable::Find(question.question_type).layout;
  style = Instantiate<QuestionStyle>(layout, screen->answers.Get());
  style->LoadQuestion(question);
  Frame();
}

void StyleDriver::AnswerRight() { StylePlayer::For(*this, *style)->AnswerRight(); }
bool StyleDriver::AnswerWrong() { return StylePlayer::For(*this, *style)->AnswerWrong(); }

bool StyleDriver::IsCorrect() {
  EXPECT_TRUE(HasAnswered());
  const bool isCorrect = style->SubmitStatus() == 1;
  if (!isCorrect) style->SetSubmitStatus(0);
  return isCorrect;
}
