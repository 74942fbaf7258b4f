#include <gtest/gtest.h>

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/StyleTable.h"
#include "support/ScopedProductSettings.h"

TEST(QTemplate, NumbersAreDifferentAndInRange) {
  for (int round = 0; round < 50; round++) {
    std::vector<int> numbers{3};
    QTemplate::PopulateValues(numbers, 4, 1, 4);
    EXPECT_EQ(numbers.front(), 3);
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{1, 2, 3, 4}));
  }
  std::vector<int> tooMany;
  EXPECT_TRUE(QTemplate::PopulateValues(tooMany, 5, 1, 4).empty());
}

TEST(QTemplate, EachButtonAnswersWithTheValueItShows) {
  auto stage = SceneObject::Create("stage");
  for (int i = 0; i < 4; i++) {
    auto choice = SceneObject::Create("choice", stage.Get());
    choice->Add<Button>();
    SceneObject::Create("face", choice.Get())->Add<UIRoundedRect>();
    SceneObject::Create("label", choice.Get())->Add<Text>();
  }
  std::vector<std::string> answers{"cat", "dog", "hen"};
  std::string tapped;
  QTemplate::AddMultipleChoice(*stage, answers, stage.Get(), [&](const std::string& answer) { tapped = answer; });

  std::vector<Color> wheel(BrandColor::colorWheel.begin(), BrandColor::colorWheel.begin() + 3);
  for (int i = 0; i < 3; i++) {
    stage->Child(i)->Get<Button>()->Press();
    EXPECT_EQ(tapped, answers[i]);
    EXPECT_EQ(stage->Child(i)->GetInSubtree<Text>()->GetText(), tapped);
    EXPECT_EQ(std::erase(wheel, stage->Child(i)->GetInSubtree<UIRoundedRect>()->GetColor()), 1u);
  }
  EXPECT_FALSE(stage->Child(3)->ActiveSelf());
  Destroy(stage);
}

TEST(QTemplate, FollowUpPromptComesAfterTheLastBar) {
  auto [text, audioKey] = QTemplate::ReadSecondPart({.id = 12, .question = "Look!|Count.| How many?"});
  EXPECT_EQ(text, "How many?");
  EXPECT_EQ(audioKey, "12_questionB");
  EXPECT_EQ(QTemplate::ReadSecondPart({.question = "How many?"}).text, "How many?");
}

TEST(StyleTable, LayoutCanDependOnTheProduct) {
  StyleRow row{.code = "mine", .layoutFor = [](int productId) { return productId % 2 == 0 ? "QSWords" : nullptr; }};
  row.layout.name = "questionstyles/QSMine";
  for (auto [product, layout] : {std::pair("maths", "questionstyles/QSMine"), {"spell", "questionstyles/QSWords"}}) {
    ScopedProductSettings settings(product);
    EXPECT_EQ(row.ForThisProduct().layout.name, layout);
  }
}
