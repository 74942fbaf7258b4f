#include "questionstyles/RowFixture.h"

#include "core/Util.h"
#include "driver/ScreenCheck.h"
#include "engine/values/Chars.h"

std::vector<std::string> AllStyleCodes() {
  std::vector<std::string> codes;
  for (const StyleRow& row : StyleTable::All()) codes.push_back(row.code);
  return codes;
}

std::string NameOfCode(const testing::TestParamInfo<std::string>& code) {
  return Chars::ReplaceAll(code.param, "/", "_");
}

// Collects the clips in every frame, because a style may change them at any moment.
class ClipListener : public Component {
 public:
  std::set<std::string> keys;
  void LateUpdate() override {
    for (const std::string& key : object->Get<ExerciseManager>()->AudioToRead())
      if (key != ",") keys.insert(key);
  }
};
COMPONENT(ClipListener)

void RowFixture::SignInTo(const std::string& productName) {
  SignIn(productName, R"({"assessmentDone":true,"kelvraAge":"6.5","timesTablesData":{},"autoRead":false})");
  shippedClips.clear();
  const std::string folder = productName == "spell" ? "TTS/KelvraSpell/" : "CEA/";
  for (const std::string& key : Chars::Split(Assets::LoadText("ClipKeys").text, "\n"))
    if (key.starts_with(folder)) shippedClips.insert(key.substr(folder.size()));
}

void RowFixture::WaitUntil(const std::function<bool()>& isSo) {
  for (int waits = 0; waits < 100 && !isSo(); ++waits) app.Settle();
}

void RowFixture::Open(std::vector<Question> rows) {
  rows.push_back({.question = "last", .question_type = "tf", .a = "true"});
  SceneParameters::LoadScene("Questions", {.questions = rows, .exercise = "xADay"});
  app.Settle();
  screen = Stage::Scene().GetInSubtree<ExerciseManager>();
  WaitUntil([&] { return screen->exerciseLoaded; });
}

// Plays as many rows as possible in each exercise. If the screen gets stuck at a row, the next row starts a new
// exercise.
void RowFixture::PlayRows(const std::vector<Question>& rows, const Way& way) {
  constexpr int maxFailures = 20;
  auto failures = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  for (auto next = rows.begin(); next != rows.end() && failures() < maxFailures;) {
    const int count = int(std::min<ptrdiff_t>(rows.end() - next, ExerciseManager::maxQuestionCount - 1));
    Open({next, next + count});
    int played = 0;
    do {
      const Question& row = *next++;
      SCOPED_TRACE(fmt::format("{} {}, window {} wide: {} | {} | {} | {} | {}", CurrentStateManager::GetProduct(),
                               row.id, app.App().GetWindow().PixelWidth(), row.question, row.a, row.b, row.c, row.d));
      if (screen->questionIndex != played) {
        ADD_FAILURE() << "the question screen skipped this row as unplayable";
        break;
      }
      EXPECT_NO_THROW(PlayRow(row, way));
    } while (++played < count && screen->questionIndex >= played);
  }
}

void RowFixture::PlayRow(const Question& row, const Way& way) {
  const int index = screen->questionIndex;
  auto isOver = [&] { return screen->questionIndex != index; };
  auto player = [&] { return StylePlayer::For(app, *screen->questionStyle, way.hands); };
  auto keepPicture = [&](const char* moment) {
    if (!way.pictures.empty()) app.Picture(fmt::format("{}-{}{}", way.pictures, row.id, moment));
  };
  const Ref<ClipListener> listener = screen->object->GetOrAdd<ClipListener>();
  listener->keys.clear();
  app.Settle();
  keepPicture("");
  CheckPictures(row);

  std::string expected = "right";
  if (player()->AnswerWrong()) {
    expected = "wrong right";
    WaitUntil([&] { return isOver() || !screen->attempts.empty(); });
    ASSERT_FALSE(isOver() || screen->isSubmitted) << "a wrong answer was marked as right";
    ASSERT_EQ(screen->incorrectCount, 1) << "one mistake was counted several times";
    app.Settle();
    keepPicture("-mistake");
  }
  player()->AnswerRight();
  for (const std::string& key : listener->keys) EXPECT_TRUE(shippedClips.contains(key)) << "there is no clip " << key;

  WaitUntil(isOver);
  std::string marks;
  for (const AssessmentResponse& attempt : isOver() ? screen->responses.at(index).attempts : screen->attempts)
    marks += std::string(marks.empty() ? "" : " ") + (attempt.correct ? "right" : "wrong");
  EXPECT_EQ(marks, expected);
}

void RowFixture::CheckPictures(const Question& row) {
  for (const std::string& name : Util::GetImagesInQuestion(row))
    EXPECT_TRUE(Assets::Has(Assets::Kind::Picture, name)) << "there is no picture " << name;
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run())
    if (finding.fault == ScreenFault::Missing) ADD_FAILURE() << finding.Line();
}
