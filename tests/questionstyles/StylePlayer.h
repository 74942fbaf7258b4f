// The simulated child of one question style, for all tests. It stands beside the style's test, in a file of its own;
// choice/ChoicePlayers.cpp has short ones to copy.
//
//   class ClockPlayer : public StylePlayer {
//     void AnswerRight() override { SetHands(row.a); Press("doneButton"); }
//     bool AnswerWrong() override { SetHands(AnHourLater(row.a)); Press("doneButton"); return true; }
//   };
//   STYLE_PLAYER(ClockPlayer, "clock")
//
// With it and with sample rows, EveryStyleTest plays the code by itself: --gtest_filter='*/clock'.
//
// It takes the answer from the row's fields and from what is shown, never from the style's own record of it, and acts
// only through the hand. It works on the real screen and in StyleDriver. Every answer has a new player, so it remembers
// nothing. It also gets rows of nonsense: then it may throw, but must not crash (`.at(1)`, not `[1]`) or go on for
// ever.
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

  // Finishes from any state, after a mistake too, through both parts of a question.
  virtual void AnswerRight() = 0;
  // Makes exactly one mistake; or does nothing and gives false, where the style knows none.
  virtual bool AnswerWrong() = 0;
  // The finger is a must. True when it can also play by the keyboard alone.
  virtual bool HasKeyboard() const { return false; }

  // --- For those who play
  static bool Knows(const std::string& code, Hands hands = Hands::Finger);
  // For the question that stands, when the screen has come to rest. Throws for a code without a player.
  static std::unique_ptr<StylePlayer> For(Hand& hand, QuestionStyle& style, Hands hands = Hands::Finger);
  // A tap; or Tab until it is aimed at, and Return.
  static void PressWith(Hand& hand, Hands hands, const SceneObject& control);

  using Maker = std::unique_ptr<StylePlayer> (*)();
  static bool Register(Maker make, const std::vector<std::string>& codes);

 protected:
  Hand* hand = nullptr;
  Question row;
  Ref<SceneObject> style;  // the root of its layout
  bool ByKeyboard() const { return hands == Hands::Keyboard; }

  // --- Looking: at what is shown, and only below the style. What is not there throws.
  Ref<SceneObject> Shown(const std::string& name) const;  // or a path
  bool IsShown(const std::string& name) const;
  template <class T>
  std::vector<Ref<T>> AllShown() const {
    return style->GetAllBelow<T>();
  }
  // The first one that passes the test; `what` names it in the complaint.
  template <class T, class Test>
  Ref<T> Shown(const std::string& what, Test test) const {
    for (const Ref<T>& one : AllShown<T>())
      if (test(*one)) return one;
    throw std::runtime_error("the player sees no " + what);
  }

  // --- Acting
  void Press(const SceneObject& control) { PressWith(*hand, hands, control); }
  void Press(const std::string& name) { Press(*Shown(name)); }
  void PressDone(const std::string& name = "doneButton");  // or Return
  void TypeOnKeypad(const std::string& digits);
  void DeleteOnKeypad(int times);
  // On the letter keyboard, with capitals and symbols. The second deletes what stands there first, and then presses
  // Done and, if the keyboard asks whether the child is sure, Yes.
  void TypeOnKeyboard(const std::string& text);
  void AnswerOnKeyboard(const std::string& text);

 private:
  Hands hands = Hands::Finger;

  void TapLetter(const std::string& letter);
};

#define STYLE_PLAYER(Player, ...)                         \
  [[maybe_unused]] static const bool registered##Player = \
      StylePlayer::Register([] { return std::unique_ptr<StylePlayer>(new Player); }, {__VA_ARGS__});
