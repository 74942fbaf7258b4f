// Every question of the four databases is played: ./test --rows, ./test --rows clock for one code, or ./test --rows
// 1261-1280 for these concepts.
#include "questionstyles/RowFixture.h"
#include "release/ChosenName.h"

class ShippedRows : public RowFixture {
 protected:
  // Signing in for each code anew would take longer than to play a few concepts.
  const std::vector<Question>& RowsOf(const std::string& product) {
    static std::map<std::string, std::vector<Question>> known;
    auto [rows, isNew] = known.try_emplace(product);
    if (isNew) {
      SignInTo(product);
      rows->second = Finish(QuestionDAO::Instance->GetAllQuestions());
      if (Release::ChosenConcepts().first > 0)
        std::erase_if(rows->second, [](const Question& row) { return !Release::IsChosen(row.concept_id); });
    }
    return rows->second;
  }
};

TEST_P(ShippedRows, TakeAMistakeAndThenTheRightAnswer) {
  for (const std::string& product : SampleRows::products) {
    std::vector<Question> rows = RowsOf(product);
    ASSERT_TRUE(!rows.empty() || Release::ChosenConcepts().first > 0) << product;
    std::erase_if(rows, [&](const Question& row) { return row.StyleCode() != Code(); });
    if (rows.empty()) continue;
    Release::hasPlayedThem = true;
    SignInTo(product);
    PlayRows(rows, {});
  }
}
FOR_EVERY_STYLE_CODE(ShippedRows)

class ShippedCodes : public SchedulingFixture {};

// Rows of another code would be played by none of the tests above.
TEST_F(ShippedCodes, HaveAStyle) {
  for (const std::string& productName : SampleRows::products) {
    SignIn(productName);
    for (const std::string& type : Finish(QuestionDAO::Instance->GetAllQuestionTypes()))
      EXPECT_TRUE(StyleTable::Has(Question{.question_type = type}.StyleCode())) << productName << ": " << type;
  }
}
