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
      if (std::vector<Question> rows = SampleRows::Load(product, Code()); !rows.empty()) return rows;
    }
    return {};
  }

  bool IsMarkedOrGivenUp() const { return screen->questionIndex > 0 || !screen->attempts.empty(); }

  // Lets the player try to answer. It's not a failure if the player can't cope with such a row.
  void LetPlayerTry() {
    testing::TestPartResultArray complaints;
    testing::ScopedFakeTestPartResultReporter quiet(&complaints);
    for (bool isCorrect : {false, true}) try {
        if (IsMarkedOrGivenUp()) return;
        auto player = StylePlayer::For(app, *screen->questionStyle);
        isCorrect ? player->AnswerRight() : void(player->AnswerWrong());
        app.Wait(2);
      } catch (const std::exception&) {
        app.Release();
      }
  }

  void TouchAtRandom() {
    for (int touches = 0; touches < 300 && !IsMarkedOrGivenUp(); ++touches) {
      std::vector<Vec2> places;
      for (const ScreenCheck::ShownControl& control : ScreenCheck::ListShownElements().controls)
        if (control.object->IsInSubtreeOf(*screen->questionStyle->object))
          places.push_back(ScreenCheck::ToCanvasRect(*control.object, control.object->LocalRect()).Centre());
      if (places.empty()) return;
      auto anyPlace = [&] { return places[Random::Whole(0, int(places.size()))]; };
      touches % 3 < 2 ? app.Tap(anyPlace()) : app.Drag(anyPlace(), anyPlace());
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
    if (StylePlayer::Knows(Code(), StylePlayer::Hands::Keyboard)) PlayRows(rows, {StylePlayer::Hands::Keyboard});
    for (const WindowShape& shape : windowShapes) {
      std::optional<ScopedTapPause> quick;
      // Real pauses between taps, so that the test notices ignored presses.
      if (&shape == std::end(windowShapes) - 1) quick.emplace(0.3);
      app.App().Resize(shape.width, shape.height);
      PlayRows(rows, {.pictures = Code() + "-" + product + "-" + shape.name});
    }
  }
  EXPECT_TRUE(hasSamples) << "it has no row in content/questions/samples";
}

// Rows also come from database updates and from teachers, and nobody checks those.
TEST_P(EveryStyle, RejectsOrMarksNonsenseQuestions) {
  const Question empty,
      nonsense = {.question = "zq {} _ | #none [", .a = "zq|-|/,", .b = "|", .c = "-99999999999", .d = "é,("};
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
  for (int actions = 0; actions < 30 && screen && screen->questionIndex < std::ssize(rows) && !HasFailure(); ++actions)
    finger.Act(app, screen->questionStyle ? screen->questionStyle->object : Ref<SceneObject>());
}
FOR_EVERY_STYLE_CODE(EveryStyle)

class EveryPlayer : public testing::TestWithParam<std::string> {};

TEST_P(EveryPlayer, AlsoWorksWithoutTheQuestionScreen) {
  for (const std::string& product : SampleRows::products) {
    const std::vector<Question> rows = SampleRows::Load(product, GetParam());
    if (rows.empty()) continue;
    StyleDriver child(rows.front(), product);
    if (child.AnswerWrong()) EXPECT_TRUE(child.IsWrong()) << product;
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect()) << product;
  }
}
FOR_EVERY_STYLE_CODE(EveryPlayer)
