#include <gtest/gtest.h>

#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/ui/Layout.h"

namespace {

class TextComponent : public testing::Test {
 protected:
  Ref<SceneObject> Build(const std::string& xml) {
    Layouts::ClearCache();
    Layouts::SetSource([xml](const std::string&) { return xml; });
    return Instantiate(Template{"sample"}, &Stage::Scene());
  }
  ~TextComponent() override {
    Layouts::ClearCache();
    Stage::Clear();
  }
};

}  // namespace

TEST_F(TextComponent, CanBeCreatedByLayoutFiles) {
  Ref<Text> text = Build(R"(<text size="600 100" text="Hello" font="title 56" align="top right" shrinkTo="30"
                                  color="#003D4C" wrap="yes"/>)")
                       ->Get<Text>();
  EXPECT_EQ(text->GetText(), "Hello");
  EXPECT_EQ(text->EffectiveFontSize(), 56);
  EXPECT_NEAR(text->TextBounds().Right(), 300, 0.1);
  EXPECT_NEAR(text->TextBounds().Top(), 50, 0.1);
  EXPECT_FALSE(text->CatchesTouchAt({}));
  EXPECT_THROW(Build(R"(<text font="title 56" align="middle"/>)"), LayoutError);
  EXPECT_THROW(Build(R"(<text font="56"/>)"), LayoutError);
}

TEST_F(TextComponent, MeasurementsAreUpToDateAfterEachChange) {
  Ref<Text> text = Build(R"(<text size="600 100" text="A cat" font="body 40"/>)")->Get<Text>();
  const float widthBefore = text->PreferredSize().x;
  EXPECT_EQ(text->Layout().Characters().size(), 5u);

  text->SetText("A cat and a dog");
  EXPECT_EQ(text->Layout().Characters().size(), 15u);
  EXPECT_GT(text->PreferredSize().x, widthBefore);

  text->SetWrap(true);
  text->object->SetSize({130, 100});
  EXPECT_GT(text->Layout().Lines().size(), 1u);

  Ref<Text> copy = Duplicate(text);
  copy->SetText("Bye");
  EXPECT_EQ(copy->Layout().Characters().size(), 3u);
  EXPECT_EQ(text->Layout().Characters().size(), 15u);
}

TEST_F(TextComponent, FitterFollowsTheTextImmediately) {
  Ref<Text> text = Build(R"(<text size="300 10" text="Short" font="body 40" wrap="yes" component="Fitter"
                                  fitHeight="Preferred"/>)")
                       ->Get<Text>();
  LayoutNow(*text->object);
  const float heightOfOneLine = text->object->Height();

  text->SetText("A message of two lines");
  LayoutNow(*text->object);
  const float distanceBetweenLines = 1.2f * 40;
  EXPECT_NEAR(text->object->Height(), heightOfOneLine + distanceBetweenLines, 0.1);
  EXPECT_NEAR(text->TextBounds().height, text->object->Height(), 0.1);
}

TEST_F(TextComponent, FormulasReportThePositionsOfTheirGaps) {
  Ref<FormulaText> text = Build(R"(<formula size="600 100" text="3 \times \gap{90} = 12"/>)")->Get<FormulaText>();
  ASSERT_EQ(text->Gaps().size(), 1u);
  const float xBefore = text->Gaps()[0].x;
  text->SetAlign(TextAlign::Right);
  EXPECT_GT(text->Gaps()[0].x, xBefore);
}
