#include "CoreFixture.h"

struct QuestionPictures : CoreFixture {};

TEST_F(QuestionPictures, AreFoundInTheRightFieldsOfEachStyle) {
  struct {
    const char* type;
    Util::QuestionTexts texts;
    std::vector<std::string> names;
  } cases[] = {
      {"Multiple Choice 2",
       {.question = "Count the #apples and the #pears here", .a = "#Big cat ", .b = "7"},
       {"pears", "Big cat"}},
      {"text", {.question = "Look at the #dog.", .hint = "Find #tree_2."}, {"dog.", "tree_2"}},
      {"text", {.question = "Look", .hint = "Find #"}, {}},
      {"WS", {.hint = "Find #tree"}, {}},
      {"DD 2", {.b = "3|#pear|x"}, {"pear"}},
      {"DD", {.b = "3"}, {"DDAPPLE"}},
      {"DD", {.b = "3|pear"}, {}},
      {"DDMC", {.b = "3|#pear", .c = "#one|two|#three"}, {"pear", "one", "three"}},
      {"scales", {.a = "2|kg|", .b = "2|kg", .c = "#cat"}, {"DDAPPLE", "cat"}},
      {"scales multiple", {.a = "#a,#b|#c", .c = "#d"}, {"a", "b", "d"}},
      {"Sliding ", {.question = "Move the #car", .a = "#big|#small"}, {"small"}},
      {"sliding", {.a = "big|small", .c = "#road"}, {"ARROW", "road"}},
      {"linking", {.a = "#cat|#dog", .b = "#cow"}, {"dog", "cat", "cow", "cow"}},
      {"match", {.a = " #cat|#dog"}, {"cat"}},
      {"timer", {.a = "#one,#two", .b = "#three|#four,#five"}, {"one", "two", "three", "four", "five"}},
      {"sorting", {.a = "x|#p,#q", .c = "#r|#s"}, {"p", "q", "r", "s"}},
      {"measure angle", {.c = "#30 |45"}, {"30°"}},
      {"t/f", {.a = "#cat"}, {}},
      {"TF", {.a = "a#b#c"}, {"abc"}},
      {"tracing", {.a = "#cat"}, {"#cat"}},
  };
  for (auto& [type, texts, names] : cases) {
    texts.question_type = type;
    EXPECT_EQ(Util::GetImagesInQuestion(texts), names) << type << " " << texts.a << " " << texts.b;
  }
}

TEST_F(QuestionPictures, IncludeTheLettersOfTracedWords) {
  ScopedProductSettings spelling("spell");
  Package({"picture éComplete1", "picture éComplete2", "picture éComplete4"});
  struct {
    std::string question, question_type = "tracing";
    std::optional<std::string> a, b, c, d = "See the #cat", hint;
  } question{.question = "ébcdefgh"};
  EXPECT_EQ(Util::GetImagesInQuestion(question),
            (std::vector<std::string>{"cat", "éForm", "éGuide", "éComplete1", "éComplete2", "bForm", "bGuide", "cForm",
                                      "cGuide", "dForm", "dGuide", "eForm", "eGuide", "fForm", "fGuide"}));
}
