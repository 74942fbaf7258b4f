#include "tools/content/SpokenText.h"

#include <gtest/gtest.h>

TEST(SpokenTextTest, SaysWhatSynthesisersPassOver) {
  const char* const cases[][2] = {
      {"#clock_7_20 What time is it?", "What time is it?"},
      {"7 × ? = 56", "7 × what number = 56"},
      {"Count in twos. 4, 6, 8, ?", "Count in twos. 4, 6, 8, what number"},
      {"What is {{1/3}} of 12?", "What is one third of 12?"},
      {"{{3/4}} + 1 {{1/2}} =", "three quarters + 1 and one half ="},
      {"Write {{7/100}} as a decimal.", "Write seven hundredths as a decimal."},
      {"Write {{15/40}} as simply as you can.", "Write fifteen over forty as simply as you can."},
      {"The fish can …", "The fish can blank"},
      {"You pay £1. It costs £3.50 or £20.", "You pay 1 pound. It costs 3 pounds 50 or 20 pounds."},
      {"It is 6 cm long. What is its area in cm²?", "It is 6 centimetres long. What is its area in square centimetres?"},
      {"10² − 4³ =", "10 squared − 4 cubed ="},
      {"Share it in the ratio 2 : 3.", "Share it in the ratio 2 to 3."},
      {"4 − (−7) =", "4 − −7 ="},
      {"3(n + 5) = 27. What is n?", "3 open bracket n + 5 close bracket = 27. What is n?"}};
  for (auto& [written, spoken] : cases) EXPECT_EQ(SpokenText(written), spoken);
}
