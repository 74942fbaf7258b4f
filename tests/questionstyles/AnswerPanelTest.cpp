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
  auto panel = app.Root()->Get<AnswerPanel>();
  std::vector<bool> marks;
  panel->Fill("3| |2|4|6|8", {panel.Get(), [&](bool isCorrect) { marks.push_back(isCorrect); }});
  EXPECT_FALSE(panel->FindButton("8"));
  for (const char* answer : {"2", "4", "6", "3"}) {
    Ref<SceneObject> button = panel->FindButton(answer);
    EXPECT_EQ(button->GetInSubtree<Text>()->GetText(), answer);
    app.Tap(button->name);
    EXPECT_EQ(panel->Chosen(), answer);
    EXPECT_EQ(Tweens::IsTweening(*button), !marks.back()) << answer;
  }
  EXPECT_EQ(marks, (std::vector{false, false, false, true}));
}

TEST(AnswerPanel, ShowsFractionsAndPicturesButNoEmptyButtons) {
  AppDriver app("questionstyles/AnswerPanel");
  auto panel = app.Root()->Get<AnswerPanel>();
  EXPECT_THROW(panel->Fill(" | ", {}), std::invalid_argument);
  panel->Fill("{{1/2}}|#star", {});
  app.Frame();
  EXPECT_TRUE(panel->FindButton("{{1/2}}")->GetInSubtree<FormulaText>());
  Ref<SceneObject> picture = panel->FindButton("#star")->Find("Cover/picture");
  EXPECT_TRUE(picture->IsActive() && picture->Get<Image>()->ShownPicture());
  EXPECT_EQ(app.Root()->GetAllInSubtree<HandlesPointerClick>().size(), 2u);
}
