#include "questionstyles/caret/QSInsertNL.h"

#include "core/helpers/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSInsertNL, {"insertnl", ProductTheme})

static constexpr char lineMarker[] = R"( ?\{.*?\}\}? ?)";

void QSInsertNL::LoadQuestion(const Question& question) {
  startingText = question.a;
  if (!Pattern(lineMarker).IsFoundIn(startingText)) throw std::invalid_argument("no line break is marked");
  ResetQuestion();
}

void QSInsertNL::ResetQuestion() {
  undoHistory.clear();
  paragraph->SetText(Pattern(lineMarker).Replace(startingText, " "), -1);
  EnableButtons(false);
}

void QSInsertNL::AddNewLine() {
  constexpr size_t maxLines = 10;
  constexpr double keypressDelay = 15 / 60.0;
  if (isKeyBlocked || paragraph->Label()->Layout().Lines().size() >= maxLines) return;
  isKeyBlocked = true;
  After(keypressDelay, this, [this] { isKeyBlocked = false; });
  Input::IgnoreSecondTap();  // a double tap would add an empty line, which only Reset can remove without a keyboard

  undoHistory.push_back(paragraph->GetText());
  const int cursorIndex = paragraph->CursorIndex();
  const std::string broken = Chars::Insert(paragraph->GetText(), cursorIndex + 1, "\n");
  paragraph->SetText(Pattern(" ?\n ?").Replace(broken, "\n"), cursorIndex);
  EnableButtons(true);
}

void QSInsertNL::UndoNewLine() {
  if (undoHistory.empty()) return;
  paragraph->SetText(undoHistory.back(), paragraph->CursorIndex());
  undoHistory.pop_back();
  EnableButtons(!undoHistory.empty());
}

void QSInsertNL::CheckAnswer() {
  submitStatus = paragraph->GetText() == Pattern(lineMarker).Replace(startingText, "\n") ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

void QSInsertNL::EnableButtons(bool enabled) {
  doneButton->SetInteractable(enabled);
  resetButton->SetInteractable(enabled);
}

void QSInsertNL::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  if (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)) AddNewLine();
  if (InputUtil::GetKeyDown(Key::Backspace)) UndoNewLine();
}
