// Plays one question style as a child would, for all tests. Players are in files next to their styles' tests.
// choice/ChoicePlayers.cpp has short ones to copy.
//
//   class ClockPlayer : public StylePlayer {
//     void AnswerRight() override { SetHands(row.a); Press("doneButton"); }
//     bool AnswerWrong() override { SetHands(AnHourLater(row.a)); Press("doneButton"); return true; }
//   };
//   STYLE_PLAYER(ClockPlayer, "clock")
//
// If there are also sample rows, EveryStyleTest plays them automatically: --gtest_filter='*/clock'.
//
// A player takes the answer from the row's fields and from what's visible, never from the style's own record, and acts
// only through `hand`. It must work both on the real screen and in StyleDriver. Each answer gets a new player, so
// players remember nothing. They also get rows of nonsense. Then they may throw, but mustn't crash (use `.at(1)`, not
// `[1]`) or run for ever.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "driver/Hand.h"
#include "questionstyles/QuestionStyle.h"

class StylePlayer {
 public:
  enum class Hands { Finger, Keyboard };
  virtual ~StylePlayer() = default;

  // Completes the question correctly from any state, even after a mistake, and including its second part.
  virtual void AnswerRight() = 0;
  // Makes exactly one mistake. If the style doesn't allow mistakes, does nothing and returns false.
  virtual bool AnswerWrong() = 0;
  // Every player must support touch. Return true if yours can also play with the keyboard alone.
  virtual bool HasKeyboard() const { return false; }

  // --- For the tests
  static bool Knows(const std::string& code, Hands hands = Hands::Finger);
  // Returns a player for the current question. Call it when the screen is at rest. Throws if the code has no player.
  static std::unique_ptr<StylePlayer> For(Hand& hand, QuestionStyle& style, Hands hands = Hands::Finger);
  // Taps the control, or presses Tab until the focus ring is on it, and then Return.
  static void PressWith(Hand& hand, Hands hands, const SceneObject& control);

  using Maker = std::unique_ptr<StylePlayer> (*)();
  static bool Register(Maker make, const std::vector<std::string>& codes);

 protected:
  Hand* hand = nullptr;
  Question row;
  Ref<SceneObject> style;  // the root of the style's layout
  bool ByKeyboard() const { return hands == Hands::Keyboard; }

  // --- Finding visible objects below the style. Shown throws if there's no such object
  Ref<SceneObject> Shown(const std::string& name) const;  // takes a name or a path
  bool IsShown(const std::string& name) const;
  template <class T>
  std::vector<Ref<T>> AllShown() const {
    return style->GetAllInSubtree<T>();
  }
  // Returns the first object that passes the test. `what` names the object in the error message.
  template <class T, class Test>
  Ref<T> Shown(const std::string& what, Test test) const {
    for (const Ref<T>& component : AllShown<T>()) {
      if (test(*component)) return component;
    }
    throw std::runtime_error("the player sees no " + what);
  }

  // --- Actions
  void Press(const SceneObject& control) { PressWith(*hand, hands, control); }
  void Press(const std::string& name) { Press(*Shown(name)); }
  void PressDone(const std::string& name = "doneButton");  // presses Return instead if the child uses the keyboard
  void TypeOnKeypad(const std::string& digits);
  void DeleteOnKeypad(int times);
  // These use the letter keyboard, with capitals and symbols. AnswerOnKeyboard deletes any earlier text first. Then it
  // presses Done and, if the keyboard asks whether the child is sure, Yes.
  void TypeOnKeyboard(const std::string& text);
  void AnswerOnKeyboard(const std::string& text);

 private:
  Hands hands = Hands::Finger;

  void TapLetter(const std::string& letter);
};

#define STYLE_PLAYER(Player, ...)                         \
  [[maybe_unused]] static const bool registered##Player = \
      StylePlayer::Register([] { return std::unique_ptr<StylePlayer>(new Player); }, {__VA_ARGS__});
