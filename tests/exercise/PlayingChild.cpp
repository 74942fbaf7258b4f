#include "PlayingChild.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/objects/Stage.h"
#include "engine/values/Chars.h"
#include "questionstyles/choice/QSMCPW.h"
#include "questionstyles/choice/QSMultipleChoice.h"
#include "questionstyles/parts/LetterTiles.h"
#include "ui/keys/Keypad.h"

bool PlayingChild::Knows(const Question& question) {
  static const std::vector<std::string> codes = {"multiplechoice", "mc",     "ordering", "eqn",  "anat", "anatwe", "tf",
                                                 "fraction",       "typete", "lcwc",     "type", "mcpw", "add"};
  return std::ranges::count(codes, question.StyleCode()) > 0;
}

static Vec2 Middle(const SceneObject& object) { return object.ToCanvas().Point(object.LocalRect().Centre()); }

void PlayingChild::PressOne(const SceneObject& object) {
  if (hands == Hands::Finger) return app.TapAt(Middle(object));
  auto isAimedAt = [&] {
    Ref<SceneObject> ring = app.Find("KeyboardFinger/ring");
    return ring && ring->IsActive() && Distance(ring->Position(), Middle(object)) < 1;
  };
  for (int i = 0; i < 60 && !isAimedAt(); ++i) app.PressKey(Key::Tab);
  EXPECT_TRUE(isAimedAt()) << "the keyboard does not reach " << object.Path();
  app.PressKey(Key::Return);
  app.Frame();
}

void PlayingChild::Press(const std::string& name) { PressOne(*app.Find(name)); }

void PlayingChild::PressOption(const SceneObject& style, const std::string& value) {
  for (const auto& option : style.GetAllBelow<QSMultipleChoice::MCButton>())
    if (option->value == value) return PressOne(*option->object);
  for (const auto& tile : style.GetAllBelow<DragTile>())
    if (tile->value == value && tile->IsAtHome()) {
      PressOne(*tile->object);
      return app.Wait(0.6);
    }
  ADD_FAILURE() << "there is no " << value;
}

void PlayingChild::Type(const SceneObject& style, const std::string& text) {
  for (char32_t code : Chars::ToCodes(text)) {
    std::string letter = Chars::FromCode(code);
    auto keypad = style.GetBelow<Keypad>();
    if (hands == Hands::Keyboard) app.Type(letter);
    else if (keypad) app.Tap(letter == "." ? "Point" : letter);
    else PressOption(style, letter);
    app.Wait(0.6);
  }
  if (hands == Hands::Keyboard) app.PressKey(Key::Return);
  else app.Tap("doneButton");
}

void PlayingChild::TypeWord(const std::string& word) {
  for (char letter : word) {
    std::string key(1, char(std::toupper(letter)));
    if (hands == Hands::Finger && std::isalpha(letter)) app.Tap(key);
    else app.Type(std::string(1, letter));
    app.Frame();
  }
  if (hands == Hands::Finger) app.Tap("Done");
  else app.PressKey(Key::Return);
  app.Wait(0.5);
}

// A number behind an s is given.
void PlayingChild::TypeFraction(const std::string& fraction) {
  std::string numbers = fraction;
  std::ranges::replace(numbers, '/', ' ');
  std::stringstream words(numbers);
  bool isFirst = true;
  for (std::string number; words >> number;) {
    if (number.starts_with("s")) continue;
    if (!isFirst) hands == Hands::Finger ? app.Tap("Arrow") : app.PressKey(Key::Tab);
    isFirst = false;
    for (char digit : number) hands == Hands::Finger ? app.Tap({digit}) : app.Type({digit});
  }
  if (hands == Hands::Finger) app.Tap("doneButton");
  else app.PressKey(Key::Return);
}

void PlayingChild::ChangeWord(const SceneObject& style, const std::string& word) {
  const auto letters = style.Get<LetterTiles>();
  for (int i = int(letters->spaces.size()) - 1; i >= 0; --i) {
    Ref<DragTile> tile = letters->TileIn(i);
    if (!tile) continue;
    if (hands == Hands::Finger) app.TapAt(Middle(*tile->object));
    else app.PressKey(Key::Backspace);
    app.Wait(0.6);
  }
  Type(style, word);
}

void PlayingChild::TurnWheel(const SceneObject& style, const std::string& word) {
  const auto wheel = style.Get<QSMCPW>()->pickerWheel;
  for (int i = 0; i < 6; ++i) app.PressKey(Key::Up);
  for (int i = 0; i < 6 && wheel->currentlySelectedItemText->GetText() != word; ++i) {
    app.PressKey(Key::Down);
    app.Wait(0.4);
  }
  if (hands == Hands::Finger) app.Tap("doneButton");
  else app.PressKey(Key::Return);
}

// What is written on the right one of several options.
static std::string RightOption(const Question& question) {
  if (question.question_type == "multiplechoice") return question.a.substr(question.a.rfind('|') + 1);
  return question.a.starts_with("mis") ? question.question : question.a.substr(0, question.a.find('|'));
}

void PlayingChild::AnswerRight(const ExerciseManager& screen) {
  const Question question = screen.questionData;
  const SceneObject& style = *screen.questionStyle->object;
  const std::string& code = question.question_type;
  const std::string word = Chars::ReplaceAll(question.question, "’", "'");
  if (code == "multiplechoice" || code == "mc") return PressOption(style, RightOption(question));
  if (code == "tf") return Press(question.a == "true" ? "trueButton" : "falseButton");
  if (code == "eqn") return Type(style, question.a);
  if (code == "anat" || code == "anatwe") return Type(style, question.question);
  if (code == "add") return ChangeWord(style, question.a.substr(question.a.find('|') + 1));
  if (code == "mcpw") return TurnWheel(style, question.question);
  if (code == "fraction") return TypeFraction(question.a);
  if (code == "typete") return TypeWord(question.a.empty() ? word : question.a.substr(0, question.a.find('|')));
  if (code == "lcwc" || code == "type") {
    if (hands == Hands::Finger) app.Tap("sliderTab");
    else app.PressKey(Key::Right);
    app.Wait(0.5);
    for (int times = code == "type" ? 3 : 1; times > 0; --times) TypeWord(word);
    return;
  }
  for (const std::string& value : {question.a, question.b, question.c, question.d})
    if (!value.empty()) PressOption(style, value);
}

bool PlayingChild::AnswerWrong(const ExerciseManager& screen) {
  const Question question = screen.questionData;
  if (question.question_type == "tf") {
    Press(question.a == "true" ? "falseButton" : "trueButton");
    return true;
  }
  for (const auto& option : screen.questionStyle->object->GetAllBelow<QSMultipleChoice::MCButton>()) {
    if (option->value == RightOption(question)) continue;
    PressOne(*option->object);
    return true;
  }
  return false;
}
