// Tests that every question style must pass. New style codes are included automatically.
#include <gtest/gtest-spi.h>

#include "driver/ScopedTapPause.h"
#include "driver/ShownElements.h"
#include "driver/WindowShapes.h"
#include "network/NetworkManager.h"
#include "questionstyles/RowFixture.h"
#include "questionstyles/StyleDriver.h"
#include "support/WildFinger.h"

class EveryStyle : public RowFixture {
 protected:
  // Signs in to a product that has samples of this style code, and returns the samples.
  std::vector<Question> SignInToItsProduct() {
    for (const std::string& product : SampleRows::products) {
      SignInTo(product);
      const std::vector<Question> samples = SampleRows::Load(product, Code());
      if (!samples.empty()) return samples;
    }
    return {};
  }

  bool IsMarkedOrGivenUp() const { return screen->questionIndex > 0 || !screen->attempts.empty(); }

  // Lets the player make a mistake and then answer. It's not a failure if the player can't cope with such a row.
  void LetPlayerTry() {
    testing::TestPartResultArray ignoredFailures;
    testing::ScopedFakeTestPartResultReporter ignoreFailures(&ignoredFailures);
    for (bool isCorrect : {false, true}) {
      try {
        if (IsMarkedOrGivenUp()) return;
        const auto player = StylePlayer::For(app, *screen->questionStyle);
        if (isCorrect) player->AnswerRight();
        else player->AnswerWrong();
        app.Wait(2);
      } catch (const std::exception&) {
        app.Release();
      }
    }
  }

  // Returns the positions of everything in the style that takes taps or drags.
  std::vector<Vec2> ControlPositions() const {
    std::vector<Vec2> positions;
    for (const ScreenCheck::ShownControl& control : ScreenCheck::ListShownElements().controls) {
      const SceneObject& object = *control.object;
      if (!object.IsInSubtreeOf(*screen->questionStyle->object)) continue;
      positions.push_back(ScreenCheck::ToCanvasRect(object, object.LocalRect()).Centre());
    }
    return positions;
  }

  // Taps twice, drags once, and so on, until the question has been marked or given up.
  void TouchAtRandom() {
    constexpr int maxTouches = 300;
    for (int touches = 0; touches < maxTouches && !IsMarkedOrGivenUp(); ++touches) {
      const std::vector<Vec2> positions = ControlPositions();
      if (positions.empty()) return;
      auto anyPosition = [&] { return positions[Random::Whole(0, int(positions.size()))]; };
      const Vec2 start = anyPosition();
      const bool isDrag = touches % 3 == 2;
      if (isDrag) app.Drag(start, anyPosition());
      else app.Tap(start);
      app.Settle();
    }
  }
};

TEST_P(EveryStyle, PlaysItsSamplesInEveryWindow) {
  ASSERT_TRUE(StylePlayer::Knows(Code())) << "it has no STYLE_PLAYER";
  bool hasSamples = false;
  for (const std::string& product : SampleRows::products) {
    SignInTo(product);
    const std::vector<Question> rows = SampleRows::Load(product, Code());
    hasSamples |= !rows.empty();

    const bool canUseKeyboard = StylePlayer::Knows(Code(), StylePlayer::Hands::Keyboard);
    if (canUseKeyboard) PlayRows(rows, {StylePlayer::Hands::Keyboard});
    for (const WindowShape& shape : windowShapes) {
      // In the last shape, the pauses between taps are real ones, so that the test notices ignored presses.
      const bool isLastShape = &shape == std::end(windowShapes) - 1;
      std::optional<ScopedTapPause> realPauses;
      if (isLastShape) realPauses.emplace(0.3);
      app.App().Resize(shape.width, shape.height);
      PlayRows(rows, {.pictures = Code() + "-" + product + "-" + shape.name});
    }
  }
  EXPECT_TRUE(hasSamples) << "it has no row in content/questions/samples";
}

// Rows also come from database updates and from teachers, and nobody checks those.
TEST_P(EveryStyle, RejectsOrMarksNonsenseQuestions) {
  const Question empty;
  const Question nonsense = {
      .question = "zq {} _ | #none [", .a = "zq|-|/,", .b = "|", .c = "-99999999999", .d = "é,("};
  SignInToItsProduct();
  for (Question row : {empty, nonsense}) {
    row.id = 987654321;
    row.question_type = Code();
    SCOPED_TRACE(row.a.empty() ? "the empty row" : "the row of nonsense");
    Open({row});
    LetPlayerTry();
    TouchAtRandom();
    EXPECT_TRUE(IsMarkedOrGivenUp()) << "the child is stuck: LoadQuestion must throw if it can't play a row";
    app.IgnorePastErrors(std::to_string(row.id));
  }
}

TEST_P(EveryStyle, SurvivesRandomInput) {
  std::vector<Question> rows = SignInToItsProduct();
  if (!NetworkManager::Instance) InstantiateLasting({"network/NetworkManager"});  // the adult check needs it
  app.UseLongFrames();
  const unsigned seed = 7 + unsigned(GTEST_FLAG_GET(random_seed));
  Random::Seed(seed);
  Random::Shuffle(rows);
  Open(rows);

  WildFinger finger(seed);
  auto isPlaying = [&] { return screen && screen->questionIndex < std::ssize(rows) && !HasFailure(); };
  for (int actions = 0; actions < 30 && isPlaying(); ++actions) {
    const Ref<QuestionStyle> style = screen->questionStyle;
    finger.Act(app, style ? style->object : Ref<SceneObject>());
  }
}
FOR_EVERY_STYLE_CODE(EveryStyle)

class EveryPlayer : public testing::TestWithParam<std::string> {};

TEST_P(EveryPlayer, AlsoWorksWithoutTheQuestionScreen) {
  for (const std::string& product : SampleRows::products) {
    const std::vector<Question> samples = SampleRows::Load(product, GetParam());
    if (samples.empty()) continue;
    StyleDriver child(samples.front(), product);
    const bool hasMadeMistake = child.AnswerWrong();
    if (hasMadeMistake) EXPECT_TRUE(child.IsWrong()) << product;
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect()) << product;
  }
}
FOR_EVERY_STYLE_CODE(EveryPlayer)

// Otherwise, the child would be marked wrong whatever they did.
TEST(StylesTest, QuestionsThatNobodyCanAnswerAreRejected) {
  const std::pair<Question, const char*> cases[] = {
      {{.question_type = "eqn", .a = ""}, "maths"},
      {{.question_type = "eqn", .a = "-5"}, "maths"},      // the keypad has no minus sign
      {{.question_type = "eqn", .a = "123456"}, "maths"},  // only five digits fit into the box
      {{.question_type = "eqn", .a = "100.25"}, "maths"},  // the point needs room, too
      {{.question_type = "typete", .a = " | "}, "english"}};
  for (const auto& [question, product] : cases)
    EXPECT_THROW(StyleDriver(question, product), std::invalid_argument) << question.question_type << " " << question.a;
}
