// Plays every question of the four databases: ./test --rows. Use ./test --rows clock for one style code, or ./test
// --rows 1261-1280 for a range of concepts.
#include "questionstyles/RowFixture.h"
#include "release/ChosenName.h"

class ShippedRows : public RowFixture {
 protected:
  // Caches the rows, because signing in again for each code would take longer than playing a few concepts.
  const std::vector<Question>& RowsOf(const std::string& product) {
    static std::map<std::string, std::vector<Question>> rowsByProduct;
    const auto [entry, isNew] = rowsByProduct.try_emplace(product);
    std::vector<Question>& rows = entry->second;
    if (isNew) {
      SignInTo(product);
      rows = Finish(QuestionDAO::Instance->GetAllQuestions());
      if (HasChosenConcepts())
        std::erase_if(rows, [](const Question& row) { return !Release::IsChosen(row.concept_id); });
    }
    return rows;
  }
  static bool HasChosenConcepts() { return Release::ChosenConcepts().first > 0; }
};

TEST_P(ShippedRows, AcceptTheRightAnswerAfterAMistake) {
  for (const std::string& product : SampleRows::products) {
    std::vector<Question> rows = RowsOf(product);
    ASSERT_TRUE(!rows.empty() || HasChosenConcepts()) << product;
    std::erase_if(rows, [&](const Question& row) { return row.StyleCode() != Code(); });
    if (rows.empty()) continue;

    Release::hasPlayedThem = true;
    SignInTo(product);
    const Way withoutPictures;
    PlayRows(rows, withoutPictures);  // makes a mistake in each row first
  }
}
FOR_EVERY_STYLE_CODE(ShippedRows)

class ShippedCodes : public SchedulingFixture {};

// The tests above would leave out rows with an unknown code.
TEST_F(ShippedCodes, HaveAStyle) {
  for (const std::string& productName : SampleRows::products) {
    SignIn(productName);
    for (const std::string& type : Finish(QuestionDAO::Instance->GetAllQuestionTypes()))
      EXPECT_TRUE(StyleTable::Has(Question{.question_type = type}.StyleCode())) << productName << ": " << type;
  }
}
