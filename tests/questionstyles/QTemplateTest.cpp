#include <gtest/gtest.h>

#include <algorithm>

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/StyleTable.h"
#include "support/ScopedProductSettings.h"

TEST(QTemplate, NumbersAreDifferentAndInRange) {
  constexpr int minValue = 1, maxValue = 4;
  for (int round = 0; round < 50; round++) {
    std::vector<int> numbers{3};
    QTemplate::PopulateValues(numbers, /*listSize=*/4, minValue, maxValue);
    EXPECT_EQ(numbers.front(), 3);
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{1, 2, 3, 4}));
  }

  std::vector<int> numbers;
  QTemplate::PopulateValues(numbers, /*listSize=*/5, minValue, maxValue);
  EXPECT_TRUE(numbers.empty()) << "there aren't five different numbers from 1 to 4";
}

static Ref<SceneObject> StageWithButtons(int count) {
  const auto stage = SceneObject::Create("stage");
  for (int i = 0; i < count; i++) {
    const auto button = SceneObject::Create("choice", stage.Get());
    button->Add<Button>();
    SceneObject::Create("face", button.Get())->Add<UIRoundedRect>();
    SceneObject::Create("label", button.Get())->Add<Text>();
  }
  return stage;
}

TEST(QTemplate, EachButtonAnswersWithTheValueItShows) {
  const Ref<SceneObject> stage = StageWithButtons(4);
  std::vector<std::string> answers{"cat", "dog", "hen"};
  std::string tapped;
  QTemplate::AddMultipleChoice(*stage, answers, stage.Get(), [&](const std::string& answer) { tapped = answer; });

  for (int i = 0; i < 3; i++) {
    const Ref<SceneObject> button = stage->Child(i);
    button->Get<Button>()->Press();
    EXPECT_EQ(tapped, answers[i]);
    EXPECT_EQ(button->GetInSubtree<Text>()->GetText(), tapped);
  }
  EXPECT_FALSE(stage->Child(3)->ActiveSelf()) << "there's no fourth answer";
  Destroy(stage);
}

TEST(QTemplate, EachButtonHasItsOwnColour) {
  const Ref<SceneObject> stage = StageWithButtons(3);
  std::vector<std::string> answers{"cat", "dog", "hen"};
  QTemplate::AddMultipleChoice(*stage, answers, stage.Get(), [](const std::string&) {});

  std::vector<Color> unusedColors(BrandColor::colorWheel.begin(), BrandColor::colorWheel.begin() + 3);
  for (const Ref<SceneObject>& button : stage->Children()) {
    const size_t usedColorCount = std::erase(unusedColors, button->GetInSubtree<UIRoundedRect>()->GetColor());
    EXPECT_EQ(usedColorCount, 1u);
  }
  Destroy(stage);
}

TEST(QTemplate, FollowUpPromptComesAfterTheLastBar) {
  const auto [text, audioKey] = QTemplate::ReadSecondPart({.id = 12, .question = "Look!|Count.| How many?"});
  EXPECT_EQ(text, "How many?");
  EXPECT_EQ(audioKey, "12_questionB");
  EXPECT_EQ(QTemplate::ReadSecondPart({.question = "How many?"}).text, "How many?");
}

TEST(StyleTable, LayoutCanDependOnTheProduct) {
  auto wordsLayoutForSpelling = [](int productId) { return productId == Constants::SPELL ? "QSWords" : nullptr; };
  StyleRow row{.code = "mine", .layoutFor = wordsLayoutForSpelling};
  row.layout.name = "questionstyles/QSMine";
  for (auto [product, layout] : {std::pair("maths", "questionstyles/QSMine"), {"spell", "questionstyles/QSWords"}}) {
    ScopedProductSettings settings(product);
    EXPECT_EQ(row.ForThisProduct().layout.name, layout);
  }
}
