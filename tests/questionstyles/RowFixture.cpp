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
    for (const std::string& key : object->Get<ExerciseManager>()->AudioToRead()) {
      const bool isPause = key == ",";
      if (!isPause) keys.insert(key);
    }
  }
};
COMPONENT(ClipListener)

void RowFixture::SignInTo(const std::string& productName) {
  SignIn(productName, R"({"assessmentDone":true,"kelvraAge":"6.5","timesTablesData":{},"autoRead":false})");

  shippedClips.clear();
  const std::string folder = productName == "spell" ? "TTS/KelvraSpell/" : "CEA/";
  for (const std::string& key : Chars::Split(Assets::LoadText("ClipKeys").text, "\n")) {
    if (key.starts_with(folder)) shippedClips.insert(key.substr(folder.size()));
  }
}

void RowFixture::WaitUntil(const std::function<bool()>& condition) {
  constexpr int maxWaits = 100;
  for (int waits = 0; waits < maxWaits && !condition(); ++waits) app.Settle();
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
  constexpr int maxRowsPerExercise = ExerciseManager::maxQuestionCount - 1;  // Open adds one
  auto failures = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  auto next = rows.begin();
  while (next != rows.end() && failures() < maxFailures) {
    const auto count = std::min<ptrdiff_t>(rows.end() - next, maxRowsPerExercise);
    const std::vector<Question> exercise(next, next + count);
    Open(exercise);
    next += PlayOpenRows(exercise, way);
  }
}

// Returns how many rows it has played. Ends early if the screen skips a row, or gets stuck at it.
int RowFixture::PlayOpenRows(const std::vector<Question>& rows, const Way& way) {
  int played = 0;
  for (const Question& row : rows) {
    SCOPED_TRACE(fmt::format("{} {}, window {} wide: {} | {} | {} | {} | {}", CurrentStateManager::GetProduct(), row.id,
                             app.App().GetWindow().PixelWidth(), row.question, row.a, row.b, row.c, row.d));
    const bool isShown = screen->questionIndex == played;
    if (isShown) EXPECT_NO_THROW(PlayRow(row, way));
    else ADD_FAILURE() << "the question screen skipped this row as unplayable";

    ++played;
    const bool isStuck = screen->questionIndex < played;
    if (!isShown || isStuck) break;
  }
  return played;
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

  const bool hasMadeMistake = player()->AnswerWrong();
  if (hasMadeMistake) {
    WaitUntil([&] { return isOver() || !screen->attempts.empty(); });
    ASSERT_FALSE(isOver() || screen->isSubmitted) << "a wrong answer was marked as right";
    ASSERT_EQ(screen->incorrectCount, 1) << "one mistake was counted several times";
    app.Settle();
    keepPicture("-mistake");
  }

  player()->AnswerRight();
  for (const std::string& key : listener->keys) EXPECT_TRUE(shippedClips.contains(key)) << "there is no clip " << key;
  WaitUntil(isOver);
  EXPECT_EQ(MarksOf(index), hasMadeMistake ? "wrong right" : "right");
}

// Returns the marks of a question's tries, such as "wrong right".
std::string RowFixture::MarksOf(int index) const {
  const bool isOver = screen->questionIndex != index;
  std::vector<std::string> marks;
  for (const AssessmentResponse& attempt : isOver ? screen->responses.at(index).attempts : screen->attempts) {
    marks.push_back(attempt.correct ? "right" : "wrong");
  }
  return Chars::Join(marks, " ");
}

void RowFixture::CheckPictures(const Question& row) {
  for (const std::string& name : Util::GetImagesInQuestion(row)) {
    EXPECT_TRUE(Assets::Has(Assets::Kind::Picture, name)) << "there is no picture " << name;
  }
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) {
    if (finding.fault == ScreenFault::Missing) ADD_FAILURE() << finding.Line();
  }
}
