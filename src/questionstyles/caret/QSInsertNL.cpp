#include "questionstyles/caret/QSInsertNL.h"

#include "core/helpers/StringExtensions.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSInsertNL, {"insertnl", ProductTheme})

// Matches a pair of braces, any text inside it, and the spaces around it.
static constexpr char lineMarker[] = R"( ?\{.*?\}\}? ?)";

void QSInsertNL::LoadQuestion(const Question& question) {
  startingText = question.a;
  if (!Pattern(lineMarker).IsFoundIn(startingText)) throw std::invalid_argument("no line break is marked");
  ResetQuestion();
}

void QSInsertNL::ResetQuestion() {
  undoHistory.clear();
  paragraph->SetText(Pattern(lineMarker).Replace(startingText, " "), /*newCaretIndex=*/0);
  EnableButtons(false);
}

// A second press of Return or a double tap would add an empty line, which only Reset can remove without a keyboard.
void QSInsertNL::IgnoreDoublePress() {
  keypressDelay.Begin();
  Input::IgnoreSecondTap();
}

void QSInsertNL::AddNewLine() {
  constexpr size_t maxLines = 10;  // more don't fit in the box, even in the smallest font size
  const bool isFull = paragraph->Label()->Layout().Lines().size() >= maxLines;
  if (keypressDelay.IsOn() || isFull) return;
  IgnoreDoublePress();

  undoHistory.push_back(paragraph->GetText());
  const int caretIndex = paragraph->CaretIndex();
  const std::string textWithBreak = Chars::Insert(paragraph->GetText(), caretIndex, "\n");
  const std::string withoutSpacesAtBreak = Pattern(" ?\n ?").Replace(textWithBreak, "\n");
  // The caret keeps its index. It's then before the break, or after it if there was a space before the caret.
  paragraph->SetText(withoutSpacesAtBreak, caretIndex);
  EnableButtons(true);
}

void QSInsertNL::UndoNewLine() {
  if (undoHistory.empty()) return;
  paragraph->SetText(undoHistory.back(), paragraph->CaretIndex());
  undoHistory.pop_back();
  EnableButtons(!undoHistory.empty());
}

void QSInsertNL::CheckAnswer() {
  const std::string solvedText = Pattern(lineMarker).Replace(startingText, "\n");
  MarkAnswer(paragraph->GetText() == solvedText);
  if (ShouldShowMistake()) answerBox->ShowMistake();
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
