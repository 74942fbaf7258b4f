#include <gtest/gtest.h>

#include "core/helpers/TextExtensions.h"
#include "engine/objects/Stage.h"
#include "engine/widgets/Button.h"
#include "support/AppDriver.h"

namespace {

struct TextExtensionsTest : testing::Test {
  static constexpr Vec2 textPosition = {40, 20};
  AppDriver app;
  Ref<Text> text;

  void SetUp() override {
    auto object = SceneObject::Create("text", &Stage::Scene());
    object->SetSize({600, 300});
    object->SetLocalPosition(textPosition);
    text = object->Add<Text>();
    text->SetFontSize(50);
  }
  const Rect& BoxOf(int index) { return text->Layout().Characters()[index].box; }
  // Returns a point on this letter. The fraction is 0 at its left edge, and 1 at its right.
  Vec2 PointOn(int index, float fraction) {
    const Rect& box = BoxOf(index);
    return text->object->LocalToCanvas().Point({box.x + box.width * fraction, box.Centre().y});
  }
};

}  // namespace

TEST_F(TextExtensionsTest, CaretIsNextToItsCharacter) {
  text->SetText("Élan vif\nété");
  float line = text->Layout().Lines()[0].height;
  struct Case {
    const char* what;
    int index;
    float anchorX;  // from 0 for the character's left edge to 1 for its right one
    float anchorY;  // 1 if the text's position is at its first line, 0 if it's at its last
    float x, y;     // relative to the text's position
  };
  const Case cases[] = {{"before the first letter", -1, 1, 1, BoxOf(0).x, 0},
                        {"after the first letter", 0, 1, 1, BoxOf(0).Right(), 0},
                        {"in the middle of a letter", 3, 0.5f, 1, BoxOf(3).Centre().x, 0},
                        {"after a space", 4, 1, 1, BoxOf(5).x, 0},
                        {"at the line feed", 8, 1, 1, BoxOf(7).Right(), 0},
                        {"at the start of the last line", 9, 0, 1, BoxOf(9).x, -line},
                        {"at its end, measured from the last line", 11, 1, 0, BoxOf(11).Right(), 0},
                        {"in the first line, measured from the last", 0, 0, 0, BoxOf(0).x, line},
                        {"in the first line, measured from the middle", 0, 0, 0.5f, BoxOf(0).x, line / 2},
                        {"beyond the end", 99, 1, 1, BoxOf(11).Right(), -line}};
  for (const Case& example : cases) {
    Vec2 place = GetCharacterPosition(*text, example.index, example.anchorX, example.anchorY);
    EXPECT_NEAR(place.x, textPosition.x + example.x, 0.01) << example.what;
    EXPECT_NEAR(place.y, textPosition.y + example.y, 0.01) << example.what;
  }
  text->SetText("");
  EXPECT_EQ(GetCharacterPosition(*text, 3), textPosition);
}

TEST_F(TextExtensionsTest, CaretPositionsInSpacesAreBetweenTheLetters) {
  text->SetText("a   b");
  const float left = BoxOf(0).Right();
  const float gap = BoxOf(4).x - left;
  // The gap is divided as if it had five spaces instead of three, to keep the caret away from the letters.
  const float fifth = gap / 5;
  EXPECT_NEAR(GetCharacterPosition(*text, 1, /*anchorX=*/0, 1, /*useSpaceCharacter=*/false).x,
              textPosition.x + left + fifth, 0.01);
  EXPECT_NEAR(GetCharacterPosition(*text, 3, /*anchorX=*/0.5f, 1, /*useSpaceCharacter=*/false).x,
              textPosition.x + left + 3.5f * fifth, 0.01);
}

TEST_F(TextExtensionsTest, SpaceWidthMovesTheCaretBackFromTheEndOfTheText) {
  text->SetText("a b ");
  const float endOfB = BoxOf(2).Right();
  const float halfSpace = BoxOf(3).width / 2;
  const Vec2 caret = GetCharacterPosition(*text, 3, 1, 1, /*useSpaceCharacter=*/true, /*useSpaceWidth=*/true);
  EXPECT_NEAR(caret.x, textPosition.x + endOfB - halfSpace, 0.01) << "the last space doesn't count";
}

TEST_F(TextExtensionsTest, TapFindsTheCharacterBeforeTheCaret) {
  EXPECT_EQ(GetNearestCharacterIndex(*text, {0, 0}), -1);
  text->SetText("ab\ncd é");  // the line break is character 2
  struct Case {
    const char* what;
    int tapped;
    float fraction;  // of the letter's width
    int index;
  };
  for (Case example : {Case{"the left part of a", 0, 0.2f, -1},
                       {"the right part of a", 0, 0.8f, 0},
                       {"the right part of b", 1, 0.8f, 1},
                       {"the right part of c", 3, 0.8f, 3},
                       {"the left part of c; the caret follows b, as it mustn't follow a line break", 3, 0.2f, 1},
                       {"the right part of the space", 5, 0.8f, 5},
                       {"the right part of é", 6, 0.9f, 6}})
    EXPECT_EQ(GetNearestCharacterIndex(*text, PointOn(example.tapped, example.fraction)), example.index)
        << example.what;
}

TEST_F(TextExtensionsTest, LinksCanBeTappedAndAreColoured) {
  text->SetText("I agree to the terms and the rules. Terms: terms");
  text->SetWrap(true);
  std::string opened;
  std::string marked = CreateInlineLinks(*text, text.Get(),
                                         {{"terms", [&] { opened += "terms "; }},
                                          {"rules", [&] { opened += "rules "; }},
                                          {"privacy", [&] { opened += "privacy "; }}});
  const Vec2 terms = PointOn(16, 0.5f);
  const Vec2 rules = PointOn(30, 0.5f);
  EXPECT_EQ(marked,
            "I agree to the <color=#0072E4><u>terms</u></color> and the <color=#0072E4><u>rules</u></color>. "
            "Terms: <color=#0072E4><u>terms</u></color>");

  text->SetText(marked);
  EXPECT_EQ(text->object->ChildCount(), 2) << "only the first place of each link can be tapped";
  app.Frame();
  app.TapAt(terms);
  app.TapAt(rules);
  EXPECT_EQ(opened, "terms rules ");
}

TEST_F(TextExtensionsTest, LinksCanHaveAnotherColourAndNoLine) {
  text->SetText("I agree to the terms.");
  const Color orange = {1, 0.5f, 0, 1};
  EXPECT_EQ(CreateInlineLinks(*text, text.Get(), {{"agree", [] {}}}, /*buttonPadding=*/{}, orange, /*underline=*/false),
            "I <color=#FF8000>agree</color> to the terms.");
}
