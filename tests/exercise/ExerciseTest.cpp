#include "ExerciseFixture.h"

namespace {
class ExerciseTest : public ExerciseFixture {};
}  // namespace

TEST_F(ExerciseTest, LooksRight) {
  for (const char* product : {"maths", "english", "tables", "spell"}) {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"6.5"})");
    UserManager::student->first_name = "Maya";
    std::vector<Question> questions = Sevens(3);
    if (product == std::string("spell"))
      for (Question& question : questions) question = {.id = question.id, .concept_id = 1001, .question = "mistake", .question_type = "mc", .a = "mis|mistayk|misteak", .d = "x"};
    std::string right = product == std::string("spell") ? "mistake" : "7", wrong = right == "7" ? "8" : "misteak";
    Play("xADay", questions);
    Picture(std::string(product) + "-question");
    AnswerAndGoOn(right);
    Answer(wrong);
    app.Wait(0.5);
    Picture(std::string(product) + "-wrong");
    AnswerAndGoOn(right);
    AnswerAndGoOn(right);
    app.Wait(1);
    Picture(std::string(product) + "-results");
  }
}
