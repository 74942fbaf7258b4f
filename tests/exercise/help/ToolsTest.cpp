#include <gmock/gmock.h>

#include "exercise/ExerciseFixture.h"
#include "exercise/tools/MultiplicationSquare.h"

class ToolsTest : public ExerciseFixture {
 protected:
  Ref<Toolbar> tools;
  Ref<MultiplicationSquare> square;

  void PlayIn(const std::string& productName, std::vector<Question> questions = Sevens(3)) {
    SignIn(productName, R"({"assessmentDone":true,"kelvraAge":"6.5","timesTablesData":{},"autoRead":false})");
    Play("xADay", questions);
    tools = screen->toolbar->tools;
    square = tools->object->GetInSubtree<MultiplicationSquare>(true);
  }
  void TapInDrawer(const std::string& button) {
    app.Tap("tab");
    app.Wait(0.3);
    app.Tap(button);
    app.Wait(0.3);
  }
  void OpenSquare() {
    TapInDrawer("toolsButton");
    app.Tap(tools->select);
    app.Tap("MultiplicationSquareRow");
    app.Tap("letsGoButton");
  }
  void NextQuestion() {
    app.Tap("exitToolsButton");
    AnswerAndGoOn("7");
  }
  void ChooseColour() {
    app.Tap(tools->pencil);
    app.Tap("colorButton");
    app.Picture("tools-swatches");
    app.Tap("swatch2");
  }
  static constexpr float highlight = 0.2f;  // of a tile that's highlighted once
  float Shade(int row, int column) { return square->TileAt(row, column)->highlightOverlay->Opacity(); }
  bool IsColoured(int row, int column) {
    return square->TileAt(row, column)->tileBack->GetColor() != Color(1, 1, 1, 1);
  }
};

TEST_F(ToolsTest, EraserTapRemovesTheStrokeThere) {
  PlayIn("maths");
  TapInDrawer("toolsButton");
  app.Stroke({Vec2(200, 400), Vec2(400, 600)});
  app.Tap(tools->eraser);
  app.TapAt({310, 490});
  EXPECT_TRUE(tools->kelvraPad->canvas->lines.empty());
}

TEST_F(ToolsTest, NumberSquareIsOnlyForMathsAndTheFirstTablesQuestions) {
  const struct {
    std::string product;
    int number;
    bool hasSquare;
  } cases[] = {{"maths", 41, true}, {"english", 1, false}, {"tables", 40, true}, {"tables", 41, false}};
  for (const auto& [productName, number, hasSquare] : cases) {
    std::vector<Question> questions = Sevens(1);
    questions[0].question_number = number;
    PlayIn(productName, questions);
    EXPECT_EQ(tools->select->object->ActiveSelf(), hasSquare) << productName << number;
  }
}

TEST_F(ToolsTest, PadDrawsUnderTheFingerAndErasesWholeStrokes) {
  PlayIn("maths");
  TapInDrawer("toolsButton");
  const auto& lines = tools->kelvraPad->canvas->lines;
  app.Stroke({Vec2(200, 400), Vec2(400, 600), Vec2(500, 400)});
  app.Stroke({Vec2(1000, 400), Vec2(1200, 500)});
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_LT(Distance(lines[1]->object->LocalToCanvas().Point(lines[1]->Points().back()), {1200, 500}), 1);
  Picture("tools-pad");

  app.Tap(tools->eraser);
  app.Press(Vec2(100, 100));
  Input::ReportPointerMoved(0, {400, 100});  // one long step that stays far away from both lines
  app.Release();
  EXPECT_EQ(lines.size(), 2u);
  app.Stroke({Vec2(1100, 600), Vec2(1100, 480)});
  EXPECT_EQ(lines.size(), 1u);
}

TEST_F(ToolsTest, PadIsClearedForTheNextQuestion) {
  PlayIn("maths");
  TapInDrawer("toolsButton");
  const auto& lines = tools->kelvraPad->canvas->lines;
  app.Stroke({app.Find(OptionNamed("7"))->CanvasCentre(), app.Find(OptionNamed("8"))->CanvasCentre()});
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_TRUE(screen->attempts.empty()) << "drawing over an answer mustn't choose it";

  app.Tap(tools->pencil);  // turns it off, so that the question gets the touches again
  AnswerAndGoOn("7");
  EXPECT_TRUE(lines.empty());
  constexpr int drawingPad = 1;
  EXPECT_THAT(screen->manipulativesAccessed, testing::ElementsAre(drawingPad)) << "the pad is still open";
}

TEST_F(ToolsTest, PencilTapDrawsADot) {
  constexpr float pencilWidth = 9.3f;
  PlayIn("maths");
  TapInDrawer("toolsButton");
  app.TapAt({600, 500});
  EXPECT_NEAR(tools->kelvraPad->canvas->lines.at(0)->DrawnBounds().width, pencilWidth, 0.5f);
}

TEST_F(ToolsTest, MagnifierIsHiddenByTheToolsAndOffForTheNextQuestion) {
  PlayIn("maths");
  TapInDrawer("magnifyingGlassButton");
  app.Drag("lens", Vec2(500, 800));
  EXPECT_LT(Distance(tools->magnifier->Position(), {500, 800}), 1);
  app.Picture("tools-lens");

  TapInDrawer("toolsButton");
  EXPECT_FALSE(tools->magnifier->IsActive() || tools->magnifyingGlass->toggledOn);
  app.Tap("exitToolsButton");
  EXPECT_TRUE(tools->magnifier->IsActive()) << "the child hasn't turned it off";

  screen->CheckAnswer(true);  // leads to the next question
  app.Wait(1.5);
  TapInDrawer("toolsButton");
  app.Tap("exitToolsButton");
  EXPECT_FALSE(tools->magnifier->IsActive());
}

TEST_F(ToolsTest, MagnifierStaysInTheWindowWhenATabletIsTurned) {
  PlayIn("maths");
  app.App().Resize(768, 1024);
  app.Wait(0.3);
  TapInDrawer("magnifyingGlassButton");
  app.Drag("lens", Vec2(500, Stage::Size().y - 100));
  app.App().Resize(1024, 768);
  app.Wait(0.3);
  EXPECT_LE(tools->magnifier->Position().y, Stage::Size().y);
}

TEST_F(ToolsTest, DoubleTapOnTheTabDoesntReportTheQuestion) {
  PlayIn("maths");
  const Vec2 partOfTab(1020, 84);  // where the report button appears when the drawer opens
  app.TapAt(partOfTab);
  app.Wait(0.15);
  app.TapAt(partOfTab);
  EXPECT_TRUE(screen->toolbar->IsOpen());
}

TEST_F(ToolsTest, DoubleTapOnTheTabInOneSlowFrameOpensTheDrawer) {
  PlayIn("maths");
  const Vec2 tab = app.Find("tab")->CanvasCentre();
  for (int taps = 0; taps < 2; ++taps) {
    Input::ReportPointerPressed(0, tab);
    Input::ReportPointerReleased(0, tab);
  }
  app.Wait(0.5);
  EXPECT_TRUE(screen->toolbar->IsOpen());
}

TEST_F(ToolsTest, DoubleTapCountsAsOneTap) {
  PlayIn("maths");
  OpenSquare();
  auto tapTwice = [&](const Ref<SceneObject>& button) {
    app.Wait(0.5);
    const Vec2 centre = button->CanvasCentre();
    for (int taps = 0; taps < 2; ++taps) app.TapAt(centre);
  };
  tapTwice(tools->eraser->object);
  EXPECT_TRUE(tools->eraser->toggledOn);
  tapTwice(square->twelveButton->object);
  EXPECT_EQ(square->maxNumber, 12);
  tapTwice(app.Find("colorButton"));
  EXPECT_TRUE(square->colorPopup->IsActive());
}

TEST_F(ToolsTest, ChosenToolsAreRecordedOnceWithTheAnswer) {
  PlayIn("maths");
  OpenSquare();
  app.Tap(tools->previous);
  EXPECT_EQ(tools->currentManipulative, tools->kelvraPad);
  app.Tap(tools->previous);
  app.Tap(tools->select);
  app.Tap("MultiplicationSquareRow");
  Picture("tools-list");
  app.Tap("infoButton");
  app.Picture("tools-info");

  NextQuestion();
  constexpr int drawingPad = 1, multiplicationSquare = 2;
  EXPECT_THAT(screen->responses.at(0).manipulatives, testing::ElementsAre(multiplicationSquare, drawingPad));
}

TEST_F(ToolsTest, HeadingsHighlightRowsColumnsAndTheSquareNumbers) {
  PlayIn("maths");
  OpenSquare();
  app.Tap("tenFrame/side/rows/cell3");
  app.Tap("tenFrame/top/columns/cell5");
  const char* squareNumbers = "tenFrame/top/corner/cell1";  // 1, 4, 9 and so on, along the diagonal
  app.Tap(squareNumbers);
  EXPECT_FLOAT_EQ(Shade(3, 5), 2 * highlight) << "row 3 and column 5 cross here";
  EXPECT_FLOAT_EQ(Shade(3, 9), highlight);
  EXPECT_FLOAT_EQ(Shade(7, 7), highlight);
  EXPECT_EQ(Shade(4, 9), 0);
  Picture("tools-square");
}

TEST_F(ToolsTest, ProductOnlyHighlightsItselfAndTheNumbersMultiplied) {
  PlayIn("maths");
  OpenSquare();
  EXPECT_EQ(square->TileAt(3, 5)->object->GetInSubtree<Text>()->GetText(), "15");
  app.Tap("tenFrame/side/rows/cell3");
  app.Tap(square->TileAt(4, 9));
  EXPECT_FLOAT_EQ(Shade(4, 9), highlight);
  EXPECT_EQ(Shade(3, 5), 0) << "row 3 was highlighted before";
  EXPECT_TRUE(app.Get<MSTile>("tenFrame/top/columns/cell9")->isHighlighted);
}

TEST_F(ToolsTest, StrokeThatBeginsOnAHeadingColoursNoProducts) {
  PlayIn("maths");
  OpenSquare();
  ChooseColour();
  app.Stroke({"tenFrame/side/rows/cell8", square->TileAt(8, 3)});
  EXPECT_FALSE(IsColoured(8, 2));
}

TEST_F(ToolsTest, ColoursAreSharedBetweenTheGridsUntilCleared) {
  PlayIn("maths");
  OpenSquare();
  ChooseColour();
  app.Stroke({square->TileAt(3, 4), square->TileAt(3, 6)});
  EXPECT_TRUE(IsColoured(3, 5));

  app.Tap("twelveButton");
  app.Tap(square->TileAt(11, 11));
  EXPECT_TRUE(IsColoured(3, 4) && IsColoured(11, 11));
  app.Picture("tools-twelve");

  app.Tap("tenButton");
  app.Tap("clearAll");
  app.Tap(screen->choiceModal->primaryButton);
  app.Tap("twelveButton");
  EXPECT_FALSE(IsColoured(3, 4) || IsColoured(11, 11));
}

TEST_F(ToolsTest, ChoosingAColourDoesNotPressTheArrowBehindIt) {
  PlayIn("maths");
  OpenSquare();
  app.Tap("zoomIn");
  app.Tap("colorButton");
  const Vec2 swatch = app.Find("swatch3")->CanvasCentre();
  for (int taps = 0; taps < 2; ++taps) app.TapAt(swatch);
  EXPECT_FALSE(square->colorPopup->IsActive());
  EXPECT_EQ(square->panned->LocalPosition(), Vec2());
}

TEST_F(ToolsTest, HeldArrowScrollsFasterAndFasterUpToTheEdge) {
  PlayIn("maths");
  OpenSquare();
  for (int i = 0; i < 5; ++i) app.Tap("zoomIn");
  EXPECT_EQ(square->zoom, 4);

  app.Press("panLeft");
  constexpr float step = 60;
  // The first step comes immediately, and each of the next three after a shorter wait.
  for (auto [seconds, steps] : {std::pair(0.6, 1), {0.6, 3}, {0.4, 4}}) {
    app.Wait(seconds);
    EXPECT_EQ(square->panned->LocalPosition().x, steps * step);
  }
  app.Wait(1);
  app.Release();
  EXPECT_NEAR(square->tenFrame->Corners()[0].x, app.Find("page/view")->Corners()[0].x, 1);
  app.Picture("tools-zoomed");
}

TEST_F(ToolsTest, NextQuestionBringsTheNumberSquareBackToItsPlace) {
  PlayIn("maths");
  OpenSquare();
  app.Tap("zoomIn");
  app.Tap("panLeft");
  EXPECT_NE(square->panned->LocalPosition(), Vec2());
  NextQuestion();
  EXPECT_EQ(square->panned->LocalPosition(), Vec2());
}
