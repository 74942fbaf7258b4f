#include <gtest/gtest.h>

#include "tools/content/SpokenText.h"

// The results are written for the voice. It only says some words right if they're spelled in another way, such as "pie"
// for π, "cloze" for the verb "close", and "ay" for the letter A.

TEST(SpokenTextTest, SaysSymbolsInWords) {
  const char* const cases[][2] = {
      {"6 × 8 =", "six times eight equals"},
      {"7 × ? = 56", "seven times what number equals fifty-six"},
      {"Count in twos. 4, 6, 8, ?", "Count in twos. Four, six, eight, what number"},
      {"1, 2, ? Which number is next?", "one, two, what number? Which number is next?"},
      {"Count in 2s. Four 25s, or 6s and 20s?", "Count in twos. Four twenty-fives, or sixes and twenties?"},
      {"What is {{1/3}} of 12?", "What is one third of twelve?"},
      {"{{3/4}} + 1 {{1/2}} =", "three quarters plus one and one half equals"},
      {"Write {{7/100}} as a decimal.", "Write seven hundredths as a decimal."},
      {"Write {{15/40}} as simply as you can.", "Write fifteen over forty as simply as you can."},
      {"{{1/2}} m and {{3/4}} kg, or 1 {{3/10}} m",
       "one half of a metre and three quarters of a kilogram, or one and three tenths metres"},
      {"A 15 m pole, a 3 cm by 5 cm photo, a £40 coat",
       "A fifteen metre pole, a three centimetre by five centimetre photo, a forty pound coat"},
      {"Cut it into 25 cm pieces. Pay with £10 notes. Print 300 dots per cm.",
       "Cut it into twenty-five centimetre pieces. Pay with ten pound notes. Print three hundred dots per centimetre."},
      {"The fish can …", "The fish can blank"},
      {"Count in 100s, then in 200s.", "Count in hundreds, then in two hundreds."},
      {"You earn £1,250.50, not £1.25 million.",
       "You earn one thousand, two hundred and fifty pounds fifty, not one point two five million pounds."},
      {"You pay £1. It costs £3.50 or 35p.", "You pay one pound. It costs three pounds fifty or thirty-five pence."},
      {"It is 6 cm long. What is its area in cm²?",
       "It is six centimetres long. What is its area in square centimetres?"},
      {"1 kg is 1,000 g.", "one kilogram is one thousand grams."},
      {"1 cm² is 100 mm², and 1 km² is big.",
       "one square centimetre is one hundred square millimetres, and one square kilometre is big."},
      {"A ticket costs £x. You get £  blank back.", "A ticket costs x pounds. You get blank pounds back."},
      {"10² − 4³ =", "ten squared minus four cubed equals"},
      {"Share it in the ratio 2 : 3.", "Share it in the ratio two to three."},
      {"It is 2 : ? Or is it … : 1?", "It is two to what number? Or is it blank to one?"},
      {"50 : 10 is the same as  blank  : 1.", "fifty to ten is the same as blank to one."},
      {"A : B is 2 : 3. A gets £1.5 million at 11 am.",
       "ay to B is two to three. Ay gets one point five million pounds at eleven ay m."},
      {"It is 4:00. Wait until 4:05 or 12:30.", "It is four o'clock. Wait until four oh five or twelve thirty."},
      {"Which number is XIV? Add MC. Open chapter X.", "Which number is x i v? Add m c. Open chapter x."},
      {"2 × 10⁶, 10⁻² or 2¹²", "two times ten to the power six, ten to the power minus two or two to the power twelve"},
      {"4π cm ≥ 9 cm", "four pie centimetres is more than or equal to nine centimetres"},
      {"It goes 9 km/h at 5°C.", "It goes nine kilometres an hour at five degrees Celsius."},
      {"Add 1°. How many cm or kg?", "Add one degree. How many centimetres or kilograms?"},
      {"£1.00 or £0.91 at 15:00", "one pound or ninety-one pence at fifteen hundred hours"},
      {"1.8C + 2t² = ?n", "one point eight C plus two t squared equals what number times n"},
      {"Cats and/or dogs, he/she, 3/4, a/b/c or km/h",
       "Cats and/or dogs, he/she, three/four, a/b/c or kilometres an hour"},
      {"Go to (−2, 3).", "Go to ( minus two, three)."},
      {"4 − (−7.25) =", "four minus minus seven point two five equals"},
      {"3(n + 5) = 27. What is n?", "three open bracket n plus five cloze bracket equals twenty-seven. What is n?"}};
  for (auto& [written, spoken] : cases) EXPECT_EQ(SpokenText(written), spoken);
}

TEST(SpokenTextTest, SaysLettersByName) {
  const char* const cases[][2] = {{R"(Which is the capital for "a"?)", R"(Which is the capital for "ay"?)"},
                                  {"Before a, e or i we use an.", "Before ay, e or i we use an."},
                                  {"Write e and a. A cat is a pet.", "Write e and ay. A cat is a pet."},
                                  {"It is often a b l e.", "It is often ay b l e."},
                                  {"Write c i a n.", "Write c i ay n."},
                                  {"Many adverbs end in ly, as in sadly.", "Many adverbs end in l y, as in sadly."},
                                  {R"(We write "ai" or "ay", not "sh".)", R"(We write "ay i" or "ay y", not "s h".)"},
                                  {R"(The words "my", "or" and "a cat".)", R"(The words "my", "or" and "a cat".)"},
                                  {R"(It is "due" soon. Add "dge".)", R"(It is "due" soon. Add "d g e".)"},
                                  {"It's a dog's life. Am I a boy?", "It's a dog's life. Am I a boy?"},
                                  {"The letters a r make one sound.", "The letters ay r make one sound."},
                                  {"A is at the top. Draw a y axis.", "ay is at the top. Draw a y axis."},
                                  {"A and B meet. A has fun and games.", "ay and B meet. A has fun and games."},
                                  {"A minus times a minus is a plus.", "A minus times a minus is a plus."},
                                  {"Write im before p, I'm sure.", "Write i m before p, I'm sure."},
                                  {"3a + a = 8", "three ay plus ay equals eight"}};
  for (auto& [written, spoken] : cases) EXPECT_EQ(SpokenText(written, SpokenSubject::Words), spoken);
}

TEST(SpokenTextTest, SaysBlanksAndNumbersInWordsOutsideMaths) {
  EXPECT_EQ(SpokenText("You are coming, … ?", SpokenSubject::Words), "You are coming, blank?");
  EXPECT_EQ(SpokenText("I see 5. 2 go away.", SpokenSubject::Words), "I see five. Two go away.");
}
