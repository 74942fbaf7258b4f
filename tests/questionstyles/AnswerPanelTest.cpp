#include <gtest/gtest.h>

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "support/AppDriver.h"

TEST(AnswerPanel, OnlyTheFirstAnswerIsRight) {
  AppDriver app("questionstyles/AnswerPanel");
  const auto panel = app.Root()->Get<AnswerPanel>();
  std::vector<bool> marks;
  panel->Fill("3| |2|4|6|8", {panel.Get(), [&](bool isCorrect) { marks.push_back(isCorrect); }});
  EXPECT_FALSE(panel->FindButton("8")) << "there are only four buttons";

  for (const char* answer : {"2", "4", "6", "3"}) {
    const Ref<SceneObject> button = panel->FindButton(answer);
    EXPECT_EQ(button->GetInSubtree<Text>()->GetText(), answer);
    app.Tap(button->name);
    EXPECT_EQ(panel->Chosen(), answer);
    const bool isShaking = Tweens::IsTweening(*button);
    EXPECT_EQ(isShaking, !marks.back()) << answer;
  }
  EXPECT_EQ(marks, (std::vector{false, false, false, true}));
}

TEST(AnswerPanel, ShowsFractionsAndPicturesButNoEmptyButtons) {
  AppDriver app("questionstyles/AnswerPanel");
  const auto panel = app.Root()->Get<AnswerPanel>();
  EXPECT_THROW(panel->Fill(" | ", {}), std::invalid_argument);

  panel->Fill("{{1/2}}|#star", {});
  app.Frame();
  EXPECT_TRUE(panel->FindButton("{{1/2}}")->GetInSubtree<FormulaText>());
  const Ref<SceneObject> picture = panel->FindButton("#star")->Find("Cover/picture");
  EXPECT_TRUE(picture->IsActive() && picture->Get<Image>()->ShownPicture());
  const size_t buttonCount = app.Root()->GetAllInSubtree<HandlesPointerClick>().size();
  EXPECT_EQ(buttonCount, 2u);
}
