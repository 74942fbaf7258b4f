#include "PlayingChild.h"

#include <gtest/gtest.h>

#include "engine/objects/Stage.h"
#include "engine/values/Chars.h"
#include "questionstyles/QSMultipleChoice.h"
#include "questionstyles/TileStyle.h"
#include "ui/Keypad.h"

bool PlayingChild::Knows(const Question& question) {
  static const std::vector<std::string> codes = {"multiplechoice", "mc", "ordering", "eqn", "anat", "anatwe"};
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

void PlayingChild::AnswerRight(const ExerciseManager& screen) {
  const Question question = screen.questionData;
  const SceneObject& style = *screen.questionStyle->object;
  const std::string& code = question.question_type;
  if (code == "multiplechoice") return PressOption(style, question.a.substr(question.a.rfind('|') + 1));
  if (code == "mc") return PressOption(style, question.a.starts_with("mis") ? question.question : question.a.substr(0, question.a.find('|')));
  if (code == "eqn") return Type(style, question.a);
  if (code == "anat" || code == "anatwe") return Type(style, question.question);
  for (const std::string& value : {question.a, question.b, question.c, question.d})
    if (!value.empty()) PressOption(style, value);
}
