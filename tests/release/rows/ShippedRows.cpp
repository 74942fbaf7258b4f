// Every question of the four databases is played: ./test --rows, or ./test --rows clock for one code.
#include "questionstyles/RowFixture.h"

class ShippedRows : public RowFixture {};

TEST_P(ShippedRows, TakeAMistakeAndThenTheRightAnswer) {
  for (const std::string& product : SampleRows::products) {
    SignInTo(product);
    std::vector<Question> rows = Finish(QuestionDAO::Instance->GetAllQuestions());
    ASSERT_FALSE(rows.empty()) << product;
    std::erase_if(rows, [&](const Question& row) { return row.StyleCode() != Code(); });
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
