#include <gmock/gmock.h>

#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/TBButton.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(LessonValueButtons, UnitIsOnlyAddedToNumbersWithoutOne) {
  const struct {
    const char *value, *unit, *shown;
  } cases[] = {{"5", "cm", "5cm"},   {"5", "£", "£5"},  {"5", "%", "5%"},
               {"5cm", "cm", "5cm"}, {"£5", "£", "£5"}, {"1/2", "kg", "1/2"}};  // fractions never have a unit
  for (auto [value, unit, shown] : cases) EXPECT_EQ(TBButton::WithUnit(value, unit), shown);
}

class LessonBarModels : public ScrollingPageFixture {
 protected:
  Ref<CEBarModel> model;

  void OpenModel(const std::string& line, const std::function<void(CDElement&)>& change = {}) {
    ConceptData lesson = LessonOf("your turn\n" + line);
    if (change) change(LastLayoutOf(lesson).frames.at(0).elements.at(0));
    Open(lesson);
    model = Nth<CEBarModel>();
    ASSERT_TRUE(ScrollTo(app, *page, *model->object));
  }
  std::vector<Ref<TBButton>> Buttons() { return page->toolbox->panelArea->GetAllInSubtree<TBButton>(); }
  Ref<TBButton> Value(const std::string& text) {  // the toolbox button with this value
    for (const Ref<TBButton>& button : Buttons()) {
      if (button->PlainText() == text) return button;
    }
    return {};
  }
  std::vector<std::string> FreeValues() {
    std::vector<std::string> texts;
    for (const Ref<TBButton>& button : Buttons()) {
      if (button->Interactable()) texts.push_back(button->PlainText());
    }
    return texts;
  }
  std::vector<std::string> Captions() {
    std::vector<std::string> texts;
    for (const Ref<BarModel>& piece : model->pieces) texts.push_back(piece->CaptionText());
    return texts;
  }
  Ref<BarCaption> CaptionOf(int piece) { return model->pieces.at(piece)->Caption(); }
  // The first piece is given. The child has to put 5km and 8km into the other two.
  void OpenSum() { OpenModel("parts: Fill it. | 3km + ?5km = ?8km | 2, 4"); }
  void Drop(const std::string& text, int piece) {
    app.Drag(Value(text), CaptionOf(piece));
    app.Settle();
  }
};

TEST_F(LessonBarModels, IncompleteAnswerIsNotMarked) {
  OpenSum();
  Drop("5km", 1);
  Tap("gradeButton");
  EXPECT_FALSE(model->hasBeenAnsweredIncorrectly || model->pieces[1]->graded);
}

TEST_F(LessonBarModels, DroppedValueReplacesAnotherButNotAGivenOne) {
  OpenSum();
  Drop("5km", 1);
  Drop("2km", 2);
  Drop("4km", 2);  // replaces the 2
  Drop("8km", 0);  // does nothing, because this value is given
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("2km", "8km"));
}

TEST_F(LessonBarModels, CheckKeepsRightValuesAndResetRemovesTheOthers) {
  OpenSum();
  Drop("5km", 1);
  Drop("4km", 2);
  Tap("gradeButton");
  EXPECT_TRUE(model->markedIncorrect);
  app.PictureInAllShapes("lesson-parts");

  Drop("2km", 1);  // does nothing, because the right value stays
  Tap("resetButton");
  EXPECT_THAT(Captions(), ElementsAre("3km", "5km", "?"));
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("2km", "4km", "8km"));

  Drop("8km", 2);
  Tap("gradeButton");
  EXPECT_TRUE(model->markedCorrect);
}

TEST_F(LessonBarModels, TapsPickUpOneValueAtATime) {
  constexpr int givenBar = 0, difference = 2;
  OpenModel("compare: How much more? | 3/4 - 1/2 = ?1/4 | 1/2, 1/8");
  Tap(Value("1/8"));
  // The child is now carrying 1/8, so these do nothing.
  Tap(Value("1/4"));
  Drop("1/4", difference);
  EXPECT_THAT(Captions(), ElementsAre("3/4", "1/2", "?"));
  app.PictureInAllShapes("lesson-compare");

  Tap(CaptionOf(givenBar));
  EXPECT_FALSE(Value("1/8")->selected) << "a given piece takes no value, so 1/8 goes back to its button";
}

TEST_F(LessonBarModels, TapsCanReplaceAWrongValue) {
  constexpr int difference = 2;
  OpenModel("compare: How much more? | 3/4 - 1/2 = ?1/4 | 1/2, 1/8");
  Tap(Value("1/8"));
  Tap(CaptionOf(difference));
  Tap("gradeButton");
  EXPECT_TRUE(CaptionOf(difference)->incorrectIcon->IsActive());

  Tap(Value("1/4"));
  Tap(CaptionOf(difference));
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("1/2", "1/8"));
  Tap("gradeButton");
  EXPECT_TRUE(model->markedCorrect);
  EXPECT_FALSE(CaptionOf(difference)->incorrectIcon->IsActive());
}

TEST_F(LessonBarModels, SlidingTapsPickAValueUpAndPutItDown) {
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 2");
  app.Drag(Value("5"), {*Value("5")->object, {20, 10}});
  Drag(CaptionOf(1), {*CaptionOf(1)->object, {10, 20}});
  EXPECT_THAT(Captions(), ElementsAre("3", "5", "8"));
}

TEST_F(LessonBarModels, SlidingTapOverAnEdgePutsTheValueWhereTheFingerWentDown) {
  OpenModel("parts: Fill it. | ?3 + ?5 = 8 | 2");
  Tap(Value("5"));
  const SceneObject& secondPart = *model->pieces[1]->object;
  const Hand::Target nearItsLeftEnd = {secondPart, {10, 0}};
  const Hand::Target inTheFirstPart = {secondPart, {-20, 0}};
  Drag(nearItsLeftEnd, inTheFirstPart);
  EXPECT_THAT(Captions(), ElementsAre("?", "5", "8"));
}

TEST_F(LessonBarModels, InvalidDataIsRepairedAndAtMostFivePiecesAreAsked) {
  // Each row begins with the value, whether it's shown, and whether the child fills it in. A label's second member is
  // the part at which it starts, counted from 0.
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 9", [](CDElement& record) {
    const char* tooFewMembers = "1,2";                 // becomes a standard part, which doesn't show its value
    const char* negativeValue = "-1,1,0,red,,0,0";     // becomes the smallest possible part
    const char* invalidFraction = "41,2,0,1/2/3,0,0";  // the label shows its value instead
    record.partData = {tooFewMembers, negativeValue};
    for (int value : {20, 21, 22, 23, 24, 25}) record.partData.push_back(fmt::format("{},0,1,Blue,,0,0", value));
    record.labelData = {invalidFraction};
  });
  EXPECT_THAT(Captions(), ElementsAre("", "0.001", "?", "?", "?", "?", "?", "25", "41"));
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("20", "21", "22", "23", "24")) << "the toolbox only has five buttons";

  // The label is for the third and fourth part.
  const Rect third = model->pieces[2]->object->CanvasBounds();
  const Rect fourth = model->pieces[3]->object->CanvasBounds();
  EXPECT_NEAR(CaptionOf(8)->object->Position().x, (third.Left() + fourth.Right()) / 2, 1);
  app.Picture("lesson-many-parts");
}

TEST_F(LessonBarModels, BarsAreSortedAndLabelsAreInTheRightPlace) {
  OpenModel("compare: Fill it. | 9 - 5 = ?4", [](CDElement& record) {
    const char* bar30InThreeParts = "30,1,0,green,3/4,3,0,0";  // labelled 3/4, so each part is 3/12
    const char* bar80InFourParts = "80,1,0,orange,,4,0,0";     // shows its value, so each part is 20
    const char* missingSum = "110,0,1,,1,0,0,0";
    const char* lengthOfLongerBar = "80,0,0,,0,1,0,0";
    const char* difference = "50,1,0,,0,0,0,0";
    record.barData = {bar30InThreeParts, bar80InFourParts};
    record.labelData = {missingSum, lengthOfLongerBar, difference};
  });
  constexpr int longerBar = 0, shorterBar = 1, sum = 2, lengthOfLongerBar = 3, difference = 4;
  EXPECT_THAT(Captions(), ElementsAre("20", "3/12", "?", "80", "50"));

  const float endOfLonger = model->pieces[longerBar]->object->CanvasBounds().Right();
  const float endOfShorter = model->pieces[shorterBar]->object->CanvasBounds().Right();
  auto xOfLabel = [&](int label) { return CaptionOf(label)->object->Position().x; };
  EXPECT_GT(xOfLabel(sum), xOfLabel(lengthOfLongerBar));
  EXPECT_GT(xOfLabel(lengthOfLongerBar), endOfLonger);
  EXPECT_NEAR(xOfLabel(difference), (endOfShorter + endOfLonger) / 2, 2) << "below the gap";
  app.Picture("lesson-side-labels");
}

TEST_F(LessonBarModels, CarriedValueIsPutDownAndDoesntBlockOtherButtons) {
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 2\n  hint: Count on from 3.");
  const Toolbox& toolbox = *page->toolbox;
  const struct {
    Ref<SceneObject> button, whatItOpens;
  } cases[] = {{toolbox.gradeButton->object, page->responseArea->object},
               {toolbox.hintButton->object, toolbox.hintModal->object},
               {page->menuButton, page->menuPanel}};
  for (const auto& [button, whatItOpens] : cases) {
    Tap(Value("5"));
    Tap(button);
    EXPECT_FALSE(Value("5")->item->object->IsActive()) << button->name;
    EXPECT_TRUE(whatItOpens->IsActive()) << button->name;
  }
}
