#include <gmock/gmock.h>

#include "concepts/elements/boxes/CEDropdown.h"
#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/TextSpeaker.h"

TEST(TypedNumber, IsFormattedAndLimitedAsTheChildTypes) {
  const struct {
    const char *culture, *keys;  // "<" deletes
    int maxDigits;
    const char* shown;
  } cases[] = {{"en-GB", "1234", 10, "1,234"},
               {"en-GB", "1234.", 10, "1,234."},
               {"en-GB", "1234.50", 10, "1,234.50"},
               {"en-GB", ".", 10, "0."},
               {"en-GB", "007", 10, "7"},
               {"en-GB", "1..2.", 10, "1.2"},
               {"en-GB", "1.234", 3, "1.23"},
               {"en-GB", "-5", 10, "-5"},
               {"en-GB", "-5-", 10, "5"},  // the second minus removes the first
               {"en-GB", "1234<", 10, "123"},
               {"en-GB", "1.5<", 10, "1."},
               {"en-GB", "1.5<<", 10, "1"},
               {"en-GB", "-5<", 10, "-0"},  // the next digit replaces the 0
               {"en-GB", "-5<<<<", 10, ""},
               {"en-GB", "-.05", 10, "-0.05"},
               {"pt-BR", "12345,5", 10, "12.345,5"},
               {"es-ES", "3,5", 10, "3,5"}};
  for (const auto& [culture, keys, maxDigits, expected] : cases) {
    const TypedNumber number{Culture(culture)};
    std::string shown;
    for (const char key : std::string(keys)) {
      if (key == '<') shown = number.WithoutLastCharacter(shown);
      else shown = number.WithKeyAppended(shown, {key}, maxDigits);
    }
    EXPECT_EQ(shown, expected) << keys;
  }
}

TEST(TypedNumber, CleansUpAnswersFromLessonsAndRefusesInvalidOnes) {
  const TypedNumber british{Culture("en-GB")};
  EXPECT_EQ(british.Normalised("01, 234"), "1234");
  EXPECT_EQ(british.Normalised("abc"), std::nullopt);
  EXPECT_EQ(british.Normalised("12345678901"), std::nullopt) << "a box for numbers has room for ten digits";
}

TEST(TypedNumber, IsReadWithTheSeparatorsOfItsCulture) {
  EXPECT_EQ(TypedNumber(Culture("pt-BR")).Parse("1.234,50"), Decimal(1234.5));
}

class AnswerBoxes : public ScrollingPageFixture {
 protected:
  using ScrollingPageFixture::ScrollingPageFixture;

  // The two pads have the same key names.
  static constexpr const char *minusKey = "first", *decimalPointKey = "second";   // for numbers
  static constexpr const char *previousBoxKey = "first", *nextBoxKey = "second";  // for fractions

  void WaitUntilStill() {
    app.Settle();
    for (int waits = 0; waits < 10 && page->IsAutoScrolling(); waits++) app.Settle();
  }
  void Tap(const Hand::Target& target) {
    app.Tap(target);
    WaitUntilStill();
  }
  void ScrollToAndTap(const Ref<Component>& target) {
    ASSERT_TRUE(ScrollTo(app, *page, *target->object));
    Tap(target);
  }
  void PressKeys(std::initializer_list<const char*> names) {
    const Ref<Overlay> pad = page->numberPad->IsActive() ? page->numberPad : page->fractionNumberPad;
    for (std::string name : names) Tap(pad->object->Find("keys/" + name));
  }
  // Scrolls until the object's middle is this far below the top of the view.
  void PutBelowTop(const SceneObject& object, float distance) {
    page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(page->PageY(object) + distance));
    WaitUntilStill();
  }
  static std::string Spaces(int count) {
    std::string lines;
    for (int i = 0; i < count; i++) lines += "space\n";
    return lines;
  }
  // Small fingers often slide like this when they press a key.
  void SlideOn(const SceneObject& button) {
    app.Press(button);
    app.MoveTo(button.CanvasCentre() + Vec2(-30, 10));
    app.Release();
    WaitUntilStill();
  }
  static bool AreOverlapping(const SceneObject& a, const SceneObject& b) {
    return a.CanvasBounds().Overlaps(b.CanvasBounds());
  }
  Ref<CFTableCell> Cell(int column, int row) { return Nth<CETable>()->CellAt(column, row); }
  void OpenNumbersToPick() { OpenTask<CETable>("pick: Tap the even numbers.\n  ?2 | ?4 | 5 | ?8"); }
  std::string ChosenCells() {  // such as "x..x"
    std::string marks;
    for (const Ref<CFTableCell>& cell : Nth<CETable>()->cells) marks += cell->selectedByUser ? 'x' : '.';
    return marks;
  }
};

TEST_F(AnswerBoxes, ASentenceIsCheckedAndResetThroughItsBox) {
  const auto& box = OpenTask<CETextInput>("number: 1 ÷ 4 = __ | 0.25");
  Tap("gradeButton");
  EXPECT_FALSE(box.markedIncorrect) << "the placeholder is not marked";

  Tap(box.object);
  PressKeys({"4"});
  app.PictureInAllShapes("boxes-number");
  Tap("gradeButton");
  EXPECT_TRUE(box.markedIncorrect);

  PressKeys({"7"});
  EXPECT_EQ(box.Shown(), "7") << "it replaces the wrong number";
  PressKeys({"answerButton", "deleteButton"});
  EXPECT_EQ(box.Shown(), "???") << "deleting a number that's marked as wrong resets the box";
  EXPECT_FALSE(page->numberPad->IsActive());
}

TEST_F(AnswerBoxes, ChildCanTypeOnAfterAMistake) {
  const auto& box = OpenTask<CETextInput>("number: 1 ÷ 4 = __ | 0.25");
  Tap(box.object);
  for (Key key : {Key('6'), Key::Return, Key::Backspace, Key('8')}) app.PressKey(key);
  EXPECT_EQ(box.Shown(), "8") << "after a mistake, the keyboard works without another tap";

  PressKeys({"deleteButton", decimalPointKey, "2", "5", "9"});
  EXPECT_EQ(box.Shown(), "0.25") << "a box in a sentence takes no more digits than its answer has";
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_FALSE(page->numberPad->IsActive());
}

TEST_F(AnswerBoxes, NumberPadOpensNextToItsBox) {
  const auto& box = OpenTask<CETextInput>("number: Twenty and twenty and twenty more make __ | 60");
  Tap(box.object);
  EXPECT_FALSE(AreOverlapping(*page->numberPad->object, *box.object));
  app.Picture("boxes-pad-left");
  PressKeys({"closeButton"});
  EXPECT_FALSE(box.IsSelected());
}

TEST_F(AnswerBoxes, PageScrollsToTheNextBoxIfItIsFarDown) {
  OpenLesson("your turn\nnumber: 1 more than 0? | 1\n" + Spaces(4) + "number: 1 less than 0? | -1");
  const Ref<CETextInput> upperBox = Nth<CETextInput>(0);
  const Ref<CETextInput> lowerBox = Nth<CETextInput>(1);
  ScrollToAndTap(upperBox);
  PressKeys({"closeButton"});

  PutBelowTop(*lowerBox->object, 850);
  const float before = page->scrollView->Position().y;
  Tap(lowerBox);
  EXPECT_LT(page->scrollView->Position().y, before);
  EXPECT_FALSE(AreOverlapping(*page->numberPad->object, *lowerBox->object));
}

TEST_F(AnswerBoxes, NumberPadCanOnlyBeDraggedWithinTheFreeSpace) {
  const auto& box = OpenTask<CETextInput>("number: 1 less than 0? | -1");
  Tap(box.object);
  const SceneObject& pad = *page->numberPad->object;
  const Vec2 topOfPad = {0, pad.Height() / 2 - 10};
  const Vec2 topLeftCorner = {5, 1080};
  const Vec2 bottomRightCorner = {1900, 5};
  app.Drag({pad, topOfPad}, topLeftCorner);
  EXPECT_FALSE(AreOverlapping(pad, *page->menuButton)) << "the menu button would hide keys";
  app.Drag({pad, topOfPad}, bottomRightCorner);
  EXPECT_NEAR(pad.CanvasBounds().Right(), page->scrollbar->CanvasBounds().Left(), 1);
  EXPECT_NEAR(pad.CanvasBounds().Bottom(), page->toolbox->Height(), 1);
}

TEST_F(AnswerBoxes, SlidingOnAKeyPressesItAndDoesntMoveTheNumberPad) {
  const auto& box = OpenTask<CETextInput>("number: 1 less than 0? | -1");
  Tap(box.object);
  const SceneObject& pad = *page->numberPad->object;
  const Vec2 positionBefore = pad.Position();
  PressKeys({minusKey});
  SlideOn(*pad.Find("keys/1"));
  EXPECT_EQ(box.Shown(), "-1");
  EXPECT_LT(Distance(pad.Position(), positionBefore), 1);
  SlideOn(*page->toolbox->gradeButton->object);
  EXPECT_TRUE(box.markedCorrect);
}

TEST_F(AnswerBoxes, NumberPadOpensInItsFinalPlaceWhileThePageScrolls) {
  for (auto [distanceFromTop, mustScroll] : {std::pair(500, false), {850, true}}) {
    OpenLesson("your turn\n" + Spaces(15) + "number: 5 - 1 = __ | 4\n" + Spaces(15));
    const SceneObject& box = *Nth<CETextInput>()->object;
    const SceneObject& pad = *page->numberPad->object;
    PutBelowTop(box, distanceFromTop);
    app.Tap(box);
    EXPECT_EQ(page->IsAutoScrolling(), mustScroll);

    const Vec2 firstPosition = pad.Position();
    WaitUntilStill();
    EXPECT_LT(Distance(pad.Position(), firstPosition), 1) << distanceFromTop;
  }
}

TEST_F(AnswerBoxes, MistakeMessageDoesntCoverTheBoxThatThePageScrollsTo) {
  OpenLesson("your turn\n" + Spaces(15) + "number: 5 - 1 = __ | 4\n" + Spaces(15));
  const Ref<CETextInput> box = Nth<CETextInput>();
  PutBelowTop(*box->object, 850);
  const float before = page->scrollView->Position().y;
  Tap(box);
  ASSERT_LT(page->scrollView->Position().y, before);

  PressKeys({"9", "answerButton"});
  ASSERT_TRUE(page->responseArea->object->IsActive());
  EXPECT_FALSE(AreOverlapping(*page->responseArea->object, *box->object));
}

TEST_F(AnswerBoxes, MistakeMessageDoesntCoverKeysAndDisappearsWhenTheChildContinues) {
  OpenLesson("your turn\nnumber: 5 - 1 = __ | 4\nfraction: Write it. | 3/4\n  hint: Count.");
  const SceneObject& message = *page->responseArea->object;
  const Ref<Component> boxes[] = {Nth<CETextInput>(), Nth<CEFractionInput>()->numerator};
  for (const Ref<Component>& box : boxes) {
    ScrollToAndTap(box);
    for (const char* nextKey : {"7", "deleteButton"}) {
      PressKeys({"9", "second", "9", "answerButton"});  // 9.9 or 9/9
      EXPECT_TRUE(message.IsActive());
      for (const Ref<Overlay>& pad : {page->numberPad, page->fractionNumberPad})
        EXPECT_FALSE(pad->IsActive() && AreOverlapping(*pad->object, message));
      PressKeys({nextKey});
      EXPECT_FALSE(message.IsActive()) << nextKey;
    }
  }

  PressKeys({"9", "answerButton"});
  EXPECT_TRUE(message.IsActive());
  Tap(page->toolbox->hintButton);
  EXPECT_FALSE(message.IsActive());
}

TEST_F(AnswerBoxes, ToolboxNeverCoversTheBoxBeingTypedInto) {
  auto openTask = [&](const std::string& task) { OpenLesson(Spaces(4) + "your turn\n" + task + "\n" + Spaces(8)); };
  // Scrolls until the toolbox covers the bottom of the task, and taps the box.
  auto tapWhenLow = [&](const SceneObject& task, const Ref<Component>& box) {
    const float bottom = page->PageY(task, task.LocalRect().Bottom());
    const float visibleHeight = page->viewport->Height() - page->toolbox->Height();
    page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(bottom + visibleHeight + 30));
    WaitUntilStill();
    ASSERT_TRUE(page->focusedElement) << "the toolbox must be open for " << task.name;
    Tap(box);
    EXPECT_GE(task.CanvasBounds().Bottom(), page->toolbox->Height() - 1) << task.name;
  };

  openTask("fraction: Write it. | 3/4");
  tapWhenLow(*Nth<CEFractionInput>()->object, Nth<CEFractionInput>()->numerator);
  // Here, "minutes" is on a line below the box.
  openTask("number: Half an hour and another half hour make __ minutes. | 60");
  tapWhenLow(*Nth<CETextInputInline>()->object, Nth<CETextInput>());
}

TEST_F(AnswerBoxes, NumberPadDoesntCoverTheSum) {
  OpenLesson("space\nspace\nyour turn\ntable: Add them.\n  1 | 2 | 3\n  4 | 5 | 6\n  ?5 | ?7 | ?9");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  for (int box = 0; box < 3; box++) {
    Tap(Nth<CETextInput>(box));
    ASSERT_TRUE(page->numberPad->IsActive());
    EXPECT_FALSE(AreOverlapping(*page->numberPad->object, *Nth<CETable>()->object)) << box;
  }
}

TEST_F(AnswerBoxes, NumberPadMakesRoomForTheHint) {
  OpenLesson("space\nspace\nyour turn\ntable: Add them.\n  1 | 2 | 3\n  4 | 5 | 6\n  ?5 | ?7 | ?9\n  hint: Add.");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  Tap(Nth<CETextInput>(2));
  Tap(page->toolbox->hintButton);
  EXPECT_FALSE(AreOverlapping(*page->numberPad->object, *page->toolbox->hintModal->object));
}

TEST_F(AnswerBoxes, NumberPadMakesRoomForTheHintInANarrowWindow) {
  app.Resize(1024, 768);
  OpenLesson("space\nspace\nyour turn\ntable: Double them.\n  4 | ?8\n  5 | ?10\n  hint: 4 + 4, and then 5 + 5.");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  Tap(Nth<CETextInput>(1));
  Tap(page->toolbox->hintButton);
  const Rect pad = page->numberPad->object->CanvasBounds();
  EXPECT_FALSE(pad.Overlaps(page->toolbox->hintModal->object->CanvasBounds()));
  EXPECT_FALSE(pad.Overlaps(Nth<CETable>()->object->CanvasBounds()));
}

TEST_F(AnswerBoxes, NumberPadDoesntCoverThePictureInANarrowWindow) {
  app.Resize(1024, 768);
  OpenLesson("space\nspace\nyour turn\nnumber: #ruler_110 This bar is __ centimetres long. | 11\n" + Spaces(15));
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETextInput>()->object));
  app.Tap(Nth<CETextInput>());
  const SceneObject& pad = *page->numberPad->object;
  const Vec2 firstPosition = pad.Position();
  WaitUntilStill();

  const auto elements = page->page->GetAllInSubtree<Element>();
  const Ref<Element> ruler = *std::ranges::find(elements, "image", [](const auto& element) { return element->Type(); });
  EXPECT_FALSE(AreOverlapping(pad, *ruler->object));
  EXPECT_LT((pad.Position() - firstPosition).Length(), 1) << "the child is about to press a key";
}

TEST_F(AnswerBoxes, TableCanBeFilledByKeyboard) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?2\n  a | ?1/2");
  const Ref<CETextInput> firstBox = Nth<CETextInput>(0);
  const Ref<CETextInput> secondBox = Nth<CETextInput>(1);
  ScrollToAndTap(firstBox);
  for (Key key : {Key::Digit1, Key::Tab}) app.PressKey(key);
  EXPECT_TRUE(secondBox->IsSelected());
  EXPECT_FALSE(firstBox->IsSelected());

  for (Key key : {Key::Digit2, Key::Tab, Key::Digit1, Key::Down, Key::Digit2, Key::Return}) app.PressKey(key);
  WaitUntilStill();
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
}

TEST_F(AnswerBoxes, TableGivesEachStarOnceAndResetKeepsRightNumbers) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?2\n  a | ?1/2");
  const Ref<CETextInput> firstBox = Nth<CETextInput>(0);
  const Ref<CETextInput> secondBox = Nth<CETextInput>(1);
  ScrollToAndTap(firstBox);
  for (Key key : {Key::Digit1, Key::Tab, Key::Digit3}) app.PressKey(key);
  WaitUntilStill();
  Tap("gradeButton");
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 1) << "only the first box is right";
  app.Picture("boxes-table");
  Tap("resetButton");
  EXPECT_EQ(firstBox->Shown(), "1");
  EXPECT_EQ(secondBox->Shown(), "???");

  Tap(secondBox);
  for (Key key : {Key::Digit2, Key::Tab, Key::Digit1, Key::Down, Key::Digit2}) app.PressKey(key);
  WaitUntilStill();
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 4) << "one for each box, and one for the whole table";
  EXPECT_EQ(page->ConceptStars, 4);
}

TEST_F(AnswerBoxes, CellTurnsGreenWhenTheChildCorrectsItsFraction) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?1/2");
  ScrollToAndTap(Nth<CETextInput>());
  for (Key key : {Key::Digit1, Key::Tab, Key::Digit1, Key::Down, Key::Digit3}) app.PressKey(key);
  WaitUntilStill();
  Tap("gradeButton");
  const Color correctFill = Cell(0, 0)->fill->GetColor();
  EXPECT_NE(Cell(1, 0)->fill->GetColor(), correctFill);

  app.Wait(4);  // the star for the number blocks taps for a while
  Tap(Nth<CEFractionInput>()->denominator);
  app.Picture("boxes-table-fraction");
  PressKeys({"2", "answerButton"});
  EXPECT_TRUE(Nth<CETable>()->markedCorrect);
  EXPECT_EQ(Cell(1, 0)->fill->GetColor(), correctFill);
}

TEST_F(AnswerBoxes, FractionCanBeTypedWithASlashAndTheNumericKeypad) {
  OpenLesson("your turn\nfraction: Write it. | 3/4");
  Ref<CEFractionInput> input = Nth<CEFractionInput>();
  ScrollToAndTap(input->numerator);
  for (Key last : {Key::Keypad5, Key::Keypad4}) {  // after the wrong answer, the caret is still in the denominator
    EXPECT_FALSE(input->markedCorrect);
    app.PressKey(Key::Keypad3);
    app.Type("/");
    for (Key key : {last, Key::KeypadEnter}) app.PressKey(key);
  }
  EXPECT_TRUE(input->markedCorrect);
}

TEST_F(AnswerBoxes, MixedNumberCanBeTypedOnAKeyboardWithTheSlashOnTheSevenKey) {
  OpenLesson("your turn\nfraction: Write it. | 2 1/6");
  ScrollToAndTap(Nth<CEFractionInput>()->integer);
  app.PressKey(Key::Digit2);
  app.Type(" ");
  app.PressKey(Key::Digit1);
  // Together with Shift, this key types a slash.
  Input::ReportKeyPressed(Key::Digit7);
  app.Type("/");
  Input::ReportKeyReleased(Key::Digit7);
  for (Key key : {Key::Digit6, Key::Return}) app.PressKey(key);
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
}

TEST_F(AnswerBoxes, KeysPressedDuringOneSlowFrameAreTypedInOrder) {
  OpenLesson("your turn\nfraction: Write it. | 21/22\nnumber: 7.1 × 3 = __ | 21.3");
  auto typeWithinOneFrame = [&](const std::string& keys) {
    for (char key : keys) {
      Input::ReportKeyPressed(Key(key));
      Input::ReportCharactersTyped({key});
      Input::ReportKeyReleased(Key(key));
    }
    app.Frame();
    app.PressKey(Key::Return);
    WaitUntilStill();
  };
  ScrollToAndTap(Nth<CEFractionInput>()->numerator);
  typeWithinOneFrame("21/22");
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
  ScrollToAndTap(Nth<CETextInput>());
  typeWithinOneFrame("21.3");
  EXPECT_TRUE(Nth<CETextInput>()->markedCorrect);
}

TEST_F(AnswerBoxes, TabMovesToTheNextBoxEvenDuringQuickTyping) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?2 | ?1/2");
  ScrollToAndTap(Nth<CETextInput>(0));
  for (Key key : {Key::Digit1, Key::Tab, Key::Digit2, Key::Tab, Key::Digit1, Key::Tab, Key::Digit2}) app.PressKey(key);
  WaitUntilStill();
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 4) << "one for each box, and one for the whole table";
}

TEST_F(AnswerBoxes, EquivalentFractionsAreOnlyAcceptedWhereAllowed) {
  const struct {
    const char* answer;  // "=" also accepts other fractions of the same value
    std::vector<const char*> typedParts;
    bool isCorrect;
  } cases[] = {{"3/4", {"3", "4"}, true},
               {"3/4", {"6", "8"}, false},
               {"3/4 | =", {"6", "8"}, true},
               {"1 1/2 | =", {"0", "3", "2"}, true},
               {"1 2/2 | =", {"2", "0", "1"}, false}};  // an equal fraction needs a numerator above 0
  for (const auto& [answer, typedParts, isCorrect] : cases) {
    OpenLesson(std::string("your turn\nfraction: Write it. | ") + answer);
    Ref<CEFractionInput> input = Nth<CEFractionInput>();
    ASSERT_TRUE(ScrollTo(app, *page, *input->object));
    Tap({*input->object, {0, input->Height() / 2 - 8}});
    for (const char* digit : typedParts) PressKeys({digit, nextBoxKey});
    PressKeys({"answerButton"});
    EXPECT_EQ(input->markedCorrect, isCorrect) << answer;
    EXPECT_EQ(input->markedIncorrect, !isCorrect) << answer;
  }
  app.Picture("boxes-fraction-wrong");
}

TEST_F(AnswerBoxes, FractionOnlyTakesDigitsInItsVisibleBoxes) {
  const auto& fraction = OpenTask<CEFractionInput>("fraction: Write it. | 3/4");
  Tap(fraction.numerator);
  PressKeys({previousBoxKey});  // does nothing, because this answer has no whole number
  PressKeys({"1", "2", "3"});
  EXPECT_EQ(fraction.numerator->EnteredValue(), 12) << "a fraction's box takes one digit more than its answer has";
}

TEST_F(AnswerBoxes, ArrowKeysOfThePadSkipAFixedNumerator) {
  const auto& fraction = OpenTask<CEFractionInput>("fraction: Write it. | 1 3/4\n  set buttonsActive: yes | no | yes");
  Tap(fraction.integer);
  PressKeys({nextBoxKey});
  EXPECT_EQ(fraction.selectedField, fraction.denominator);
  PressKeys({previousBoxKey});
  EXPECT_EQ(fraction.selectedField, fraction.integer);
}

TEST_F(AnswerBoxes, FractionIsOnlyMarkedWhenCompleteAndOnlyTheSelectedBoxIsClearedAfterAMistake) {
  const auto& fraction = OpenTask<CEFractionInput>("fraction: Write it. | 3/4");
  Tap(fraction.numerator);
  PressKeys({"1", "2", "answerButton"});
  EXPECT_FALSE(fraction.markedIncorrect) << "the denominator is still empty";

  PressKeys({"4"});
  app.PictureInAllShapes("boxes-fraction");
  PressKeys({"answerButton"});
  EXPECT_TRUE(fraction.markedIncorrect);

  PressKeys({previousBoxKey, "3", "answerButton"});  // the denominator still has its 4
  EXPECT_TRUE(fraction.markedCorrect);
  EXPECT_TRUE(fraction.hasBeenAnsweredIncorrectly);
}

TEST_F(AnswerBoxes, CrossDisappearsWhenAFractionIsResetOrCorrected) {
  for (const char* button : {"resetButton", "fractionNumberPad/keys/deleteButton"}) {
    const auto& fraction = OpenTask<CEFractionInput>("fraction: Write it. | 3/4");
    Tap(fraction.numerator);
    PressKeys({"5", nextBoxKey, "6", "answerButton"});
    ASSERT_EQ(fraction.sign->GetPicture(), fraction.incorrectSign);
    Tap(button);
    EXPECT_NE(fraction.sign->GetPicture(), fraction.incorrectSign) << button;
  }
}

TEST_F(AnswerBoxes, LongListStaysOnTheScreenAndLocksAfterTheRightChoice) {
  OpenLesson("your turn\ngap: A half is __ of it. | 50% | [1/3] | [3/4] | 5% | 20% | 2%");
  Ref<CEDropdown> gap = Nth<CEDropdown>();
  auto pick = [&](const std::string& option) {
    for (const Ref<DropDownRow>& row : gap->dropdown->OpenedList()->GetAllInSubtree<DropDownRow>()) {
      if (row->label->GetText() == option) return Tap(row);
    }
    FAIL() << "no row " << option;
  };
  ScrollToAndTap(gap->dropdown);
  EXPECT_GE(gap->dropdown->OpenedList()->CanvasBounds().Bottom(), 0);
  EXPECT_LE(gap->dropdown->OpenedList()->CanvasBounds().Top(), page->viewport->Height());
  app.Picture("boxes-list");

  const std::string oneThird = gap->record.dropdownOptions[1];  // with the markup that stacks the fraction
  pick(oneThird);
  EXPECT_TRUE(gap->box->incorrectIcon->IsActive());
  app.Picture("boxes-list-wrong");

  Tap(gap->dropdown);
  pick("50\\%");  // the right one
  Tap(gap->dropdown);
  EXPECT_FALSE(gap->dropdown->IsOpen());
  gap->Grade();
  EXPECT_EQ(page->TotalStars, 1);
}

TEST_F(AnswerBoxes, DragTogglesEachCellItReachesAndDoesntScrollThePage) {
  OpenNumbersToPick();
  const float position = page->scrollView->Position().y;
  app.Stroke({Cell(0, 0), Cell(2, 0), Cell(1, 0)});  // passes the 4 twice, so it's off again
  EXPECT_EQ(ChosenCells(), "x.x.");
  EXPECT_EQ(page->scrollView->Position().y, position);
}

TEST_F(AnswerBoxes, SlidingTapOverAnEdgeOnlyChoosesTheCellWhereTheFingerWentDown) {
  OpenNumbersToPick();
  const SceneObject& four = *Cell(1, 0)->object;
  const float edge = four.Width() / 2;
  Drag({four, {edge - 10, 0}}, {four, {edge + 15, 0}});
  EXPECT_EQ(ChosenCells(), ".x..");
}

TEST_F(AnswerBoxes, CheckOutlinesMissingCellsAndResetKeepsTheRightOnes) {
  OpenNumbersToPick();
  const Ref<CFTableCell> two = Cell(0, 0);
  const Ref<CFTableCell> four = Cell(1, 0);
  const Ref<CFTableCell> five = Cell(2, 0);
  const Ref<CFTableCell> eight = Cell(3, 0);
  Tap(two);
  Tap(five);
  Tap("gradeButton");
  EXPECT_TRUE(four->dottedInnerStroke->object->IsActive()) << "the child should have chosen it, too";
  app.PictureInAllShapes("boxes-pick");

  Tap("resetButton");
  Tap(two);  // does nothing, because it's right
  EXPECT_EQ(ChosenCells(), "x...");

  Tap(four);
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 0) << "the 8 is missing";
  Tap(eight);
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 1);
}

TEST_F(AnswerBoxes, QuickDragSkipsNoCells) {
  OpenTask<CETable>("pick: Tap the numbers below 9.\n  ?1 | ?2 | ?3 | ?4 | ?5 | ?6 | ?7 | ?8 | 9 | 10");
  Drag(Cell(0, 0), Cell(7, 0));
  EXPECT_EQ(ChosenCells(), "xxxxxxxx..");
}

// A table is 960 x 480 if it has the full width and height, or else 480 x 240. Its cells share that space, but are 96
// to 240 wide and 48 to 120 high.
TEST_F(AnswerBoxes, TableLimitsItsSizeAndSkipsCellsOutsideIt) {
  constexpr float titleScale = 0.5f;  // a title row is only half as high as the others, and a title column half as wide
  const CDElement fullSize = {.numberOfTilesAlongXAxis = 5,
                              .numberOfTilesAlongYAxis = 4,
                              .isFullHeight = true,
                              .isFullWidth = true,
                              .hasTitleRow = true};
  // Without the full width, there are at most five columns. There is always at least one row.
  const CDElement tooManyColumnsAndNoRow = {
      .numberOfTilesAlongXAxis = 12, .numberOfTilesAlongYAxis = 0, .hasTitleColumn = true};
  const CDElement squareCells = {.numberOfTilesAlongXAxis = 10,
                                 .numberOfTilesAlongYAxis = 10,
                                 .isFullHeight = true,
                                 .isFullWidth = true,
                                 .squareCells = true};
  const CDElement singleCellWithItsOwnSize = {.customCellSize = true, .customCellWidth = 2000};
  const std::pair<CDElement, Vec2> cases[] = {{fullSize, {5 * 192, (titleScale + 3) * 120}},
                                              {tooManyColumnsAndNoRow, {(titleScale + 4) * 96, 120}},
                                              {squareCells, {10 * 48, 10 * 48}},
                                              {singleCellWithItsOwnSize, {960, 48}}};
  const CDFrame outsideTheTable = {.columnIndex = 10};
  for (auto [table, size] : cases) {
    table.type = "table";
    table.scaleX = table.scaleY = 1;
    Open({.layouts = {{.type = "table", .frames = {{{table}}}, .tableCellFrames = {{}, outsideTheTable}}}});
    EXPECT_EQ(Nth<CETable>()->object->Size(), size);
    EXPECT_EQ(Nth<CLTable>()->tableCellFrames.size(), 1u);
    EXPECT_EQ(Nth<CLTable>()->TaskCount(), 0);
  }
}

class EnglishAnswerBoxes : public AnswerBoxes {
 protected:
  EnglishAnswerBoxes() : AnswerBoxes("english") {}
};

TEST_F(EnglishAnswerBoxes, OnlyOneCellIsSelectedAndDraggingScrollsThePage) {
  OpenLesson("One.\nTwo.\nThree.\nFour.\nyour turn\npick: Tap the verb.\n  The | pig | ?eats");
  ScrollToAndTap(Cell(0, 0));
  Tap(Cell(1, 0));
  EXPECT_EQ(ChosenCells(), ".x.");
  Tap(Cell(1, 0));
  EXPECT_EQ(ChosenCells(), "...");
  const float position = page->scrollView->Position().y;
  app.Drag(Cell(2, 0), Cell(2, 0)->object->Position() - Vec2(0, 200));
  EXPECT_GT(page->scrollView->Position().y, position);
  EXPECT_EQ(ChosenCells(), "...") << "scrolling chooses nothing";
}

TEST_F(EnglishAnswerBoxes, TapOnTheSpeakerInACellSelectsIt) {
  ConceptData lesson =
      LessonOf("One.\nTwo.\nThree.\nFour.\nyour turn\npick: Tap the verb.\n  The | pig | ?eats", false);
  for (CDElement& word : LastLayoutOf(lesson).tableCellFrames[1].elements) {
    word.hideSpeaker = false;
    word.spokenText = "pig";
  }
  Open(lesson);
  ASSERT_TRUE(ScrollTo(app, *page, *Cell(1, 0)->object));
  Tap(Cell(1, 0)->object->GetInSubtree<TextSpeaker>());
  EXPECT_EQ(ChosenCells(), ".x.");
}

TEST_F(EnglishAnswerBoxes, SecondTapSelectsTheCellIfTheFirstHasOnlyStoppedThePage) {
  OpenLesson("One.\nTwo.\nThree.\nFour.\nyour turn\npick: Tap the verb.\n  The | pig | ?eats\n" + Spaces(15));
  ASSERT_TRUE(ScrollTo(app, *page, *Cell(0, 0)->object));
  app.Throw(Cell(0, 0), Vec2(0, 1200));
  ASSERT_TRUE(page->scrollView->IsGliding());
  const auto tapQuickly = [&] { app.TapAt(Cell(1, 0)->object->Position()); };
  tapQuickly();
  EXPECT_EQ(ChosenCells(), "...");
  app.Wait(0.2);
  tapQuickly();
  EXPECT_EQ(ChosenCells(), ".x.");
  app.Wait(0.2);
  tapQuickly();
  EXPECT_EQ(ChosenCells(), ".x.") << "a double tap doesn't undo the choice";
}
