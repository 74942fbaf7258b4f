#include <gmock/gmock.h>

#include "concepts/elements/boxes/CEDropdown.h"
#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/scrolling/PageFixture.h"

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
               {"en-GB", "-5-", 10, "5"},
               {"en-GB", "1234<", 10, "123"},
               {"en-GB", "1.5<", 10, "1."},
               {"en-GB", "1.5<<", 10, "1"},
               {"en-GB", "-5<", 10, "-0"},
               {"en-GB", "-5<<<<", 10, ""},
               {"en-GB", "-.05", 10, "-0.05"},
               {"pt-BR", "12345,5", 10, "12.345,5"},
               {"es-ES", "3,5", 10, "3,5"}};
  for (const auto& each : cases) {
    const TypedNumber number{Culture(each.culture)};
    std::string shown;
    for (char key : std::string(each.keys))
      shown = key == '<' ? number.WithoutLastCharacter(shown) : number.WithKeyAppended(shown, {key}, each.maxDigits);
    EXPECT_EQ(shown, each.shown) << each.keys;
  }
  const TypedNumber british{Culture("en-GB")};
  EXPECT_EQ(british.Normalised("01, 234"), "1234");
  EXPECT_EQ(british.Normalised("abc"), std::nullopt);
  EXPECT_EQ(british.Normalised("12345678901"), std::nullopt);
  EXPECT_EQ(TypedNumber(Culture("pt-BR")).Parse("1.234,50"), Decimal(1234.5));
}

class AnswerBoxes : public ScrollingPageFixture {
 protected:
  using ScrollingPageFixture::ScrollingPageFixture;

  void Rest() {
    app.Settle();
    for (int waits = 0; waits < 10 && page->IsAutoScrolling(); waits++) app.Settle();
  }
  void Tap(const Hand::Target& target) {
    app.Tap(target);
    Rest();
  }
  void Reach(const Ref<Component>& target) {
    ASSERT_TRUE(ScrollTo(app, *page, *target->object));
    Tap(target);
  }
  void Keys(std::initializer_list<const char*> names) {
    const Ref<Overlay> pad = page->numberPad->IsActive() ? page->numberPad : page->fractionNumberPad;
    for (std::string name : names) Tap(pad->object->Find("keys/" + name));
  }
  // Small fingers often slide like this when they press a key.
  void SlideOn(const SceneObject& button) {
    app.Press(button);
    app.MoveTo(button.CanvasCentre() + Vec2(-30, 10));
    app.Release();
    Rest();
  }
  static Rect OnCanvas(const SceneObject& object) {
    const auto corners = object.Corners();
    return Rect::FromEdges(corners[0].x, corners[0].y, corners[2].x, corners[2].y);
  }
  Ref<CFTableCell> Cell(int column, int row) { return Nth<CETable>()->CellAt(column, row); }
  std::string Chosen() {
    std::string marks;
    for (const Ref<CFTableCell>& cell : Nth<CETable>()->cells) marks += cell->selectedByUser ? 'x' : '.';
    return marks;
  }
};

TEST_F(AnswerBoxes, ASentenceIsCheckedAndResetThroughItsBox) {
  OpenLesson("your turn\nnumber: 1 ÷ 4 = __ | 0.25");
  Ref<CETextInput> box = Nth<CETextInput>();
  ASSERT_TRUE(ScrollTo(app, *page, *box->object));
  Tap("gradeButton");
  EXPECT_FALSE(box->markedIncorrect) << "the placeholder is not marked";
  Tap(box);
  Keys({"4"});
  app.PictureInAllShapes("boxes-number");
  Tap("gradeButton");
  EXPECT_TRUE(box->markedIncorrect);
  Keys({"7"});
  EXPECT_EQ(box->Shown(), "7");
  Keys({"answerButton", "deleteButton"});
  EXPECT_EQ(box->Shown(), "???");
  EXPECT_FALSE(page->numberPad->IsActive());

  Tap(box);
  for (Key key : {Key('6'), Key::Return, Key::Backspace, Key('8')}) app.PressKey(key);
  EXPECT_EQ(box->Shown(), "8") << "after a mistake, the keyboard works without another tap";
  Keys({"deleteButton", "second", "2", "5", "9"});
  Tap("gradeButton");
  EXPECT_EQ(box->Shown(), "0.25");
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_FALSE(page->numberPad->IsActive());
}

TEST_F(AnswerBoxes, NumberPadNeverCoversItsBoxOrLeavesTheFreeSpace) {
  OpenLesson(
      "your turn\nnumber: Twenty and twenty and twenty more make __ | 60\nspace\nspace\nspace\nspace\n"
      "number: And 1 less than 0? | -1");
  const SceneObject& pad = *page->numberPad->object;
  Reach(Nth<CETextInput>(0));
  EXPECT_FALSE(OnCanvas(pad).Overlaps(OnCanvas(*Nth<CETextInput>(0)->object)));
  app.Picture("boxes-pad-left");
  Keys({"closeButton"});
  EXPECT_FALSE(Nth<CETextInput>(0)->IsSelected());

  // Scrolls the box so low that a tap must scroll the page.
  page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(page->PageY(*Nth<CETextInput>(1)->object) + 850));
  Rest();
  const float before = page->scrollView->Position().y;
  Tap(Nth<CETextInput>(1));
  EXPECT_LT(page->scrollView->Position().y, before);
  EXPECT_FALSE(OnCanvas(pad).Overlaps(OnCanvas(*Nth<CETextInput>(1)->object)));

  app.Drag({pad, {0, pad.Height() / 2 - 10}}, Vec2(5, 1080));
  EXPECT_FALSE(OnCanvas(pad).Overlaps(OnCanvas(*page->menuButton))) << "the menu button would hide keys";
  app.Drag({pad, {0, pad.Height() / 2 - 10}}, Vec2(1900, 5));
  EXPECT_NEAR(OnCanvas(pad).Right(), OnCanvas(*page->scrollbar).Left(), 1);
  EXPECT_NEAR(OnCanvas(pad).Bottom(), page->toolbox->Height(), 1);
  Keys({"first"});
  SlideOn(*pad.Find("keys/1"));
  EXPECT_EQ(Nth<CETextInput>(1)->Shown(), "-1");
  EXPECT_NEAR(OnCanvas(pad).Right(), OnCanvas(*page->scrollbar).Left(), 1) << "the pad stays";
  SlideOn(*page->toolbox->gradeButton->object);
  EXPECT_TRUE(Nth<CETextInput>(1)->markedCorrect);
}

TEST_F(AnswerBoxes, NumberPadOpensInItsFinalPlaceWhileThePageScrolls) {
  std::string room;
  for (int i = 0; i < 15; i++) room += "space\n";
  for (float fromTop : {500, 850}) {
    OpenLesson("your turn\n" + room + "number: 5 - 1 = __ | 4\n" + room);
    const SceneObject &box = *Nth<CETextInput>()->object, &pad = *page->numberPad->object;
    page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(page->PageY(box) + fromTop));
    Rest();
    app.Tap(box);
    EXPECT_EQ(page->IsAutoScrolling(), fromTop > 600);
    const Vec2 opened = pad.Position();
    Rest();
    EXPECT_LT(Distance(pad.Position(), opened), 1) << fromTop;
  }
}

TEST_F(AnswerBoxes, MistakeMessageDoesntCoverTheBoxThatThePageScrollsTo) {
  std::string room;
  for (int i = 0; i < 15; i++) room += "space\n";
  OpenLesson("your turn\n" + room + "number: 5 - 1 = __ | 4\n" + room + "number: 5 - 2 = __ | 3");
  const Ref<CETextInput> box = Nth<CETextInput>(0);
  page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(page->PageY(*box->object) + 850));
  Rest();
  const float before = page->scrollView->Position().y;
  Tap(box);
  ASSERT_LT(page->scrollView->Position().y, before);
  Keys({"9", "answerButton"});
  ASSERT_TRUE(page->responseArea->object->IsActive());
  EXPECT_FALSE(OnCanvas(*page->responseArea->object).Overlaps(OnCanvas(*box->object)));
}

TEST_F(AnswerBoxes, MistakeMessageDoesntCoverKeysAndDisappearsWhenTheChildContinues) {
  OpenLesson("your turn\nnumber: 5 - 1 = __ | 4\nfraction: Write it. | 3/4\n  hint: Count.");
  const SceneObject& words = *page->responseArea->object;
  for (const Ref<Component>& box :
       {Ref<Component>(Nth<CETextInput>()), Ref<Component>(Nth<CEFractionInput>()->numerator)}) {
    Reach(box);
    for (const char* next : {"7", "deleteButton"}) {
      Keys({"9", "second", "9", "answerButton"});
      EXPECT_TRUE(words.IsActive());
      for (const Ref<Overlay>& pad : {page->numberPad, page->fractionNumberPad})
        EXPECT_FALSE(pad->IsActive() && OnCanvas(*pad->object).Overlaps(OnCanvas(words)));
      Keys({next});
      EXPECT_FALSE(words.IsActive()) << next;
    }
  }
  Keys({"9", "answerButton"});
  EXPECT_TRUE(words.IsActive());
  Tap(page->toolbox->hintButton);
  EXPECT_FALSE(words.IsActive());
}

TEST_F(AnswerBoxes, ToolboxNeverCoversTheBoxBeingTypedInto) {
  const std::string spaces = "space\nspace\nspace\nspace\n";
  auto typeLow = [&](const std::string& task, auto wholeOf, auto boxOf) {
    OpenLesson(spaces + "your turn\n" + task + "\n" + spaces + spaces);
    const SceneObject& whole = *wholeOf()->object;
    const float foot = page->PageY(whole, whole.LocalRect().Bottom());
    page->scrollView->SetVerticalPosition(
        page->ScrollPositionForTop(foot + page->viewport->Height() - page->toolbox->Height() + 30));
    Rest();
    ASSERT_TRUE(page->focusedElement) << task;
    Tap(boxOf());
    EXPECT_GE(OnCanvas(whole).Bottom(), page->toolbox->Height() - 1) << task;
  };
  typeLow(
      "fraction: Write it. | 3/4", [this] { return Nth<CEFractionInput>(); },
      [this] { return Nth<CEFractionInput>()->numerator; });
  typeLow(
      "number: Half an hour and another half hour make __ minutes. | 60",  // "minutes" is on a line below the box
      [this] { return Nth<CETextInputInline>(); }, [this] { return Nth<CETextInput>(); });
}

TEST_F(AnswerBoxes, NumberPadDoesntCoverTheSum) {
  OpenLesson("space\nspace\nyour turn\ntable: Add them.\n  1 | 2 | 3\n  4 | 5 | 6\n  ?5 | ?7 | ?9\n  hint: Add.");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  for (int box = 0; box < 3; box++) {
    Tap(Nth<CETextInput>(box));
    ASSERT_TRUE(page->numberPad->IsActive());
    EXPECT_FALSE(OnCanvas(*page->numberPad->object).Overlaps(OnCanvas(*Nth<CETable>()->object))) << box;
  }
  Tap(page->toolbox->hintButton);
  EXPECT_FALSE(OnCanvas(*page->numberPad->object).Overlaps(OnCanvas(*page->toolbox->hintModal->object)));
}

TEST_F(AnswerBoxes, NumberPadMakesRoomForTheHintInANarrowWindow) {
  app.Resize(1024, 768);
  OpenLesson("space\nspace\nyour turn\ntable: Double them.\n  4 | ?8\n  5 | ?10\n  hint: 4 + 4, and then 5 + 5.");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  Tap(Nth<CETextInput>(1));
  Tap(page->toolbox->hintButton);
  const Rect pad = OnCanvas(*page->numberPad->object);
  EXPECT_FALSE(pad.Overlaps(OnCanvas(*page->toolbox->hintModal->object)));
  EXPECT_FALSE(pad.Overlaps(OnCanvas(*Nth<CETable>()->object)));
}

TEST_F(AnswerBoxes, NumberPadDoesntCoverThePictureInANarrowWindow) {
  app.Resize(1024, 768);
  std::string room;
  for (int i = 0; i < 15; i++) room += "space\n";
  OpenLesson("space\nspace\nyour turn\nnumber: #ruler_110 This bar is __ centimetres long. | 11\n" + room);
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETextInput>()->object));
  app.Tap(Nth<CETextInput>());
  const SceneObject& pad = *page->numberPad->object;
  const Vec2 place = pad.Position();
  Rest();
  const auto parts = page->page->GetAllInSubtree<Element>();
  const Ref<Element> ruler = *std::ranges::find(parts, "image", [](const Ref<Element>& part) { return part->Type(); });
  EXPECT_FALSE(OnCanvas(pad).Overlaps(OnCanvas(*ruler->object)));
  EXPECT_LT((pad.Position() - place).Length(), 1) << "the child is about to press a key";
}

TEST_F(AnswerBoxes, TableCanBeFilledByKeyboardAndGivesEachStarOnce) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?2\n  a | ?1/2");
  Reach(Nth<CETextInput>(0));
  for (Key key : {Key::Digit1, Key::Tab}) app.PressKey(key);
  EXPECT_TRUE(Nth<CETextInput>(1)->IsSelected());
  EXPECT_FALSE(Nth<CETextInput>(0)->IsSelected());
  app.PressKey(Key::Digit3);
  Rest();
  Tap("gradeButton");
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 1);
  app.Picture("boxes-table");
  Tap("resetButton");
  EXPECT_EQ(Nth<CETextInput>(0)->Shown(), "1");
  EXPECT_EQ(Nth<CETextInput>(1)->Shown(), "???");

  Tap(Nth<CETextInput>(1));
  for (Key key : {Key::Digit2, Key::Tab, Key::Digit1, Key::Down, Key::Digit2, Key::Return}) app.PressKey(key);
  Rest();
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 4);
  EXPECT_EQ(page->ConceptStars, 4);
}

TEST_F(AnswerBoxes, FractionCanBeTypedWithASlashAndTheNumericKeypad) {
  OpenLesson("your turn\nfraction: Write it. | 3/4");
  Ref<CEFractionInput> input = Nth<CEFractionInput>();
  Reach(input->numerator);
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
  Reach(Nth<CEFractionInput>()->integer);
  app.PressKey(Key::Digit2);
  app.Type(" ");
  app.PressKey(Key::Digit1);
  Input::ReportKeyPressed(Key::Digit7);
  app.Type("/");
  Input::ReportKeyReleased(Key::Digit7);
  for (Key key : {Key::Digit6, Key::Return}) app.PressKey(key);
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
}

TEST_F(AnswerBoxes, KeysPressedDuringOneSlowFrameAreTypedInOrder) {
  OpenLesson("your turn\nfraction: Write it. | 21/22\nnumber: 7.1 × 3 = __ | 21.3");
  auto typeAtOnce = [&](const std::string& keys) {
    for (char key : keys) {
      Input::ReportKeyPressed(Key(key));
      Input::ReportCharactersTyped({key});
      Input::ReportKeyReleased(Key(key));
    }
    app.Frame();
    app.PressKey(Key::Return);
    Rest();
  };
  Reach(Nth<CEFractionInput>()->numerator);
  typeAtOnce("21/22");
  EXPECT_TRUE(Nth<CEFractionInput>()->markedCorrect);
  Reach(Nth<CETextInput>());
  typeAtOnce("21.3");
  EXPECT_TRUE(Nth<CETextInput>()->markedCorrect);
}

TEST_F(AnswerBoxes, TabMovesToTheNextBoxEvenDuringQuickTyping) {
  OpenLesson("your turn\ntable: Fill it.\n  ?1 | ?2 | ?1/2");
  Reach(Nth<CETextInput>(0));
  for (Key key : {Key::Digit1, Key::Tab, Key::Digit2, Key::Tab, Key::Digit1, Key::Tab, Key::Digit2}) app.PressKey(key);
  Rest();
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 4);
}

TEST_F(AnswerBoxes, EquivalentFractionsAreOnlyAcceptedWhereAllowed) {
  const struct {
    const char* task;
    std::vector<const char*> typed;
    bool isCorrect;
  } cases[] = {{"3/4", {"3", "4"}, true},
               {"3/4", {"6", "8"}, false},
               {"3/4 | =", {"6", "8"}, true},
               {"1 1/2 | =", {"0", "3", "2"}, true},
               {"1 2/2 | =", {"2", "0", "1"}, false}};
  for (const auto& each : cases) {
    OpenLesson(std::string("your turn\nfraction: Write it. | ") + each.task);
    Ref<CEFractionInput> input = Nth<CEFractionInput>();
    ASSERT_TRUE(ScrollTo(app, *page, *input->object));
    Tap({*input->object, {0, input->Height() / 2 - 8}});
    for (const char* digit : each.typed) Keys({digit, "second"});
    Keys({"answerButton"});
    EXPECT_EQ(input->markedCorrect, each.isCorrect) << each.task;
    EXPECT_EQ(input->markedIncorrect, !each.isCorrect) << each.task;
  }
  app.Picture("boxes-fraction-wrong");
}

TEST_F(AnswerBoxes, FractionIsOnlyMarkedWhenCompleteAndOnlyTheSelectedBoxIsClearedAfterAMistake) {
  OpenLesson("your turn\nfraction: Write it. | 3/4");
  Ref<CEFractionInput> input = Nth<CEFractionInput>();
  Reach(input->numerator);
  Keys({"first", "1", "2", "3", "answerButton"});
  EXPECT_EQ(input->numerator->EnteredValue(), 12) << "the hidden whole number takes no digits";
  EXPECT_FALSE(input->markedIncorrect);
  Keys({"4"});
  app.PictureInAllShapes("boxes-fraction");
  Keys({"answerButton", "first", "3", "answerButton"});
  EXPECT_TRUE(input->markedCorrect);
  EXPECT_TRUE(input->hasBeenAnsweredIncorrectly);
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
  Reach(gap->dropdown);
  EXPECT_GE(OnCanvas(*gap->dropdown->OpenedList()).Bottom(), 0);
  EXPECT_LE(OnCanvas(*gap->dropdown->OpenedList()).Top(), page->viewport->Height());
  app.Picture("boxes-list");
  pick(gap->record.dropdownOptions[1]);
  EXPECT_TRUE(gap->box->incorrectIcon->IsActive());
  app.Picture("boxes-list-wrong");
  Tap(gap->dropdown);
  pick("50\\%");
  Tap(gap->dropdown);
  EXPECT_FALSE(gap->dropdown->IsOpen());
  gap->Grade();
  EXPECT_EQ(page->TotalStars, 1);
}

TEST_F(AnswerBoxes, DragSelectsCellsAndResetKeepsTheRightOnes) {
  OpenLesson("your turn\npick: Tap the even numbers.\n  ?2 | ?4 | 5 | ?8");
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETable>()->object));
  const float position = page->scrollView->Position().y;
  app.Stroke({Cell(0, 0), Cell(2, 0), Cell(1, 0)});
  EXPECT_EQ(Chosen(), "x.x.");
  EXPECT_EQ(page->scrollView->Position().y, position);
  Tap("gradeButton");
  EXPECT_TRUE(Cell(1, 0)->dottedInnerStroke->object->IsActive());
  app.PictureInAllShapes("boxes-pick");
  Tap("resetButton");
  Tap(Cell(0, 0));
  EXPECT_EQ(Chosen(), "x...");
  const float edge = Cell(1, 0)->Width() / 2;
  Drag({*Cell(1, 0)->object, {edge - 10, 0}}, {*Cell(1, 0)->object, {edge + 15, 0}});
  EXPECT_EQ(Chosen(), "xx..") << "a sliding tap over the edge";
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 0);
  Tap(Cell(3, 0));
  Tap("gradeButton");
  EXPECT_EQ(page->TotalStars, 1);
}

TEST_F(AnswerBoxes, QuickDragSkipsNoCells) {
  OpenTask<CETable>("pick: Tap the numbers below 9.\n  ?1 | ?2 | ?3 | ?4 | ?5 | ?6 | ?7 | ?8 | 9 | 10");
  Drag(Cell(0, 0), Cell(7, 0));
  EXPECT_EQ(Chosen(), "xxxxxxxx..");
}

TEST_F(AnswerBoxes, TableLimitsItsSizeAndSkipsCellsOutsideIt) {
  const struct {
    CDElement table;
    Vec2 size;
  } cases[] = {{{.numberOfTilesAlongXAxis = 5,
                 .numberOfTilesAlongYAxis = 4,
                 .isFullHeight = true,
                 .isFullWidth = true,
                 .hasTitleRow = true},
                {960, 420}},
               {{.numberOfTilesAlongXAxis = 12, .numberOfTilesAlongYAxis = 0, .hasTitleColumn = true}, {432, 120}},
               {{.numberOfTilesAlongXAxis = 10,
                 .numberOfTilesAlongYAxis = 10,
                 .isFullHeight = true,
                 .isFullWidth = true,
                 .squareCells = true},
                {480, 480}},
               {{.customCellSize = true, .customCellWidth = 2000}, {960, 48}}};
  for (auto [table, size] : cases) {
    table.type = "table";
    table.scaleX = table.scaleY = 1;
    Open({.layouts = {{.type = "table", .frames = {{{table}}}, .tableCellFrames = {{}, {.columnIndex = 10}}}}});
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
  Reach(Cell(0, 0));
  Tap(Cell(1, 0));
  EXPECT_EQ(Chosen(), ".x.");
  Tap(Cell(1, 0));
  EXPECT_EQ(Chosen(), "...");
  const float position = page->scrollView->Position().y;
  app.Drag(Cell(2, 0), Cell(2, 0)->object->Position() - Vec2(0, 200));
  EXPECT_GT(page->scrollView->Position().y, position);
}
