#include <gmock/gmock.h>

#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/TBButton.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(LessonValueButtons, UnitIsOnlyAddedOnce) {
  const std::array<const char*, 3> cases[] = {{"5", "cm", "5cm"},   {"5", "£", "£5"},  {"5", "%", "5%"},
                                              {"5cm", "cm", "5cm"}, {"£5", "£", "£5"}, {"1/2", "kg", "1/2"}};
  for (auto [value, symbol, text] : cases) EXPECT_EQ(TBButton::WithUnit(value, symbol), text);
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
  void Drop(const std::string& text, int piece) {
    app.Drag(Value(text), CaptionOf(piece));
    app.Settle();
  }
};

TEST_F(LessonBarModels, CheckKeepsRightValuesAndResetRemovesTheOthers) {
  OpenModel("parts: Fill it. | 3km + ?5km = ?8km | 2, 4");  // pieces 0, 1 and 2
  Drop("5km", 1);
  Tap("gradeButton");
  EXPECT_FALSE(model->hasBeenAnsweredIncorrectly || model->pieces[1]->graded) << "it is only incomplete";

  Drop("2km", 2);
  Drop("4km", 2);  // replaces the 2
  Drop("8km", 0);  // does nothing, because this value is given
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("2km", "8km"));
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

TEST_F(LessonBarModels, OneValueAtATimeCanBeMovedByTaps) {
  OpenModel("compare: How much more? | 3/4 - 1/2 = ?1/4 | 1/2, 1/8");
  // The child picks up 1/8, and can't pick up another value in the meantime.
  Tap(Value("1/8"));
  Tap(Value("1/4"));
  Drop("1/4", 2);
  EXPECT_THAT(Captions(), ElementsAre("3/4", "1/2", "?"));
  app.PictureInAllShapes("lesson-compare");
  Tap(CaptionOf(0));
  EXPECT_FALSE(Value("1/8")->selected);

  Tap(Value("1/8"));
  Tap(CaptionOf(2));
  Tap("gradeButton");
  EXPECT_TRUE(CaptionOf(2)->incorrectIcon->IsActive());

  Tap(Value("1/4"));
  Tap(CaptionOf(2));
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("1/2", "1/8"));
  Tap("gradeButton");
  EXPECT_TRUE(model->markedCorrect);
  EXPECT_FALSE(CaptionOf(2)->incorrectIcon->IsActive());
}

TEST_F(LessonBarModels, SlidingTapsPickAValueUpAndPutItDown) {
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 2");
  app.Drag(Value("5"), {*Value("5")->object, {20, 10}});
  Drag(CaptionOf(1), {*CaptionOf(1)->object, {10, 20}});
  EXPECT_THAT(Captions(), ElementsAre("3", "5", "8"));

  OpenModel("parts: Fill it. | ?3 + ?5 = 8 | 2");
  Tap(Value("5"));
  Drag({*model->pieces[1]->object, {10, 0}}, {*model->pieces[1]->object, {-20, 0}});
  EXPECT_THAT(Captions(), ElementsAre("?", "5", "8")) << "a drag over the edge";
}

TEST_F(LessonBarModels, InvalidDataIsRepairedAndAtMostFivePiecesAreAsked) {
  // Each row begins with the value, whether it's shown, and whether the child fills it in. A label's second member is
  // the part at which it starts, counted from 0.
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 9", [](CDElement& record) {
    record.partData = {"1,2", "-1,1,0,red,,0,0"};
    for (int value : {20, 21, 22, 23, 24, 25}) record.partData.push_back(fmt::format("{},0,1,Blue,,0,0", value));
    record.labelData = {"41,2,0,1/2/3,0,0"};
  });
  EXPECT_THAT(Captions(), ElementsAre("", "0.001", "?", "?", "?", "?", "?", "25", "41"));
  EXPECT_THAT(FreeValues(), UnorderedElementsAre("20", "21", "22", "23", "24"));

  // The label is for the third and fourth part.
  const Rect third = model->pieces[2]->object->CanvasBounds();
  const Rect fourth = model->pieces[3]->object->CanvasBounds();
  EXPECT_NEAR(CaptionOf(8)->object->Position().x, (third.Left() + fourth.Right()) / 2, 1);
  app.Picture("lesson-many-parts");
}

TEST_F(LessonBarModels, BarsAreSortedAndLabelsAreInTheRightPlace) {
  // A bar of 30 in three parts, and one of 80 in four. The labels are for their sum, for the longer bar, and for the
  // difference below the bars.
  OpenModel("compare: Fill it. | 9 - 5 = ?4", [](CDElement& record) {
    record.barData = {"30,1,0,green,3/4,3,0,0", "80,1,0,orange,,4,0,0"};
    record.labelData = {"110,0,1,,1,0,0,0", "80,0,0,,0,1,0,0", "50,1,0,,0,0,0,0"};
  });
  EXPECT_THAT(Captions(), ElementsAre("20", "3/12", "?", "80", "50"));
  const float endOfLonger = model->pieces[0]->object->CanvasBounds().Right();
  const float endOfShorter = model->pieces[1]->object->CanvasBounds().Right();
  EXPECT_GT(CaptionOf(2)->object->Position().x, CaptionOf(3)->object->Position().x);
  EXPECT_GT(CaptionOf(3)->object->Position().x, endOfLonger);
  EXPECT_NEAR(CaptionOf(4)->object->Position().x, (endOfShorter + endOfLonger) / 2, 2);
  app.Picture("lesson-side-labels");
}

TEST_F(LessonBarModels, CarriedValueDoesntBlockOtherButtons) {
  OpenModel("parts: Fill it. | 3 + ?5 = 8 | 2\n  hint: Count on from 3.");
  const Toolbox& toolbox = *page->toolbox;
  for (const Ref<SceneObject>& other : {toolbox.gradeButton->object, toolbox.hintButton->object, page->menuButton}) {
    Tap(Value("5"));
    Tap(other);
    EXPECT_FALSE(Value("5")->item->object->IsActive());
  }
}
