#include <gtest/gtest.h>

#include "support/AppDriver.h"
#include "ui/buttons/CTAButton.h"
#include "ui/buttons/CompositeButton.h"
#include "ui/buttons/HoverColours.h"

namespace {
struct CTAButtonTest : testing::Test {
  AppDriver app{"ui/CTAButton"};
  Ref<CTAButton> button = app.Root()->Get<CTAButton>();

  float FaceBottom() const { return button->fill->object->OffsetsFromAnchors().bottom; }
  Vec2 LabelPosition() {
    app.Wait(0.2);
    return button->label->object->Position();
  }
};
using Theme = CTAButton::ColourTheme;
}  // namespace

TEST_F(CTAButtonTest, SaysOkByDefault) {
  button->Initialise({});
  EXPECT_EQ(button->label->GetText(), "OK");
}

TEST_F(CTAButtonTest, HasItsThemesColoursWithAndWithoutAPointer) {
  struct Colours {
    uint32_t fill, border, text;
  };
  struct Case {
    Theme theme;
    Colours atRest, hovered;
  };
  const Case cases[] = {{Theme::Blue, {0x0072E4, 0x005198, 0xFFFFFF}, {0x005DB1, 0x005198, 0xFFFFFF}},
                        {Theme::Green, {0x37DC7A, 0x037F35, 0x3B3B3B}, {0x04943E, 0x037F35, 0xFFFFFF}},
                        {Theme::White, {0xFFFFFF, 0xEEEEEE, 0x3B3B3B}, {0xFFFFFF, 0x0072E4, 0x0072E4}}};
  auto expectColours = [&](const Colours& colours) {
    EXPECT_EQ(Color32(button->fill->GetColor()), Color32(Color::Hex(colours.fill)));
    EXPECT_EQ(Color32(button->border->GetColor()), Color32(Color::Hex(colours.border)));
    EXPECT_EQ(Color32(button->label->GetColor()), Color32(Color::Hex(colours.text)));
  };
  for (const auto& [theme, atRest, hovered] : cases) {
    button->Initialise({}, {}, {}, theme);
    expectColours(atRest);
    app.Press("CTAButton");
    expectColours(hovered);
    app.Release();
    expectColours(atRest);
  }
}

TEST_F(CTAButtonTest, CustomThemeKeepsTheColourSetByItsScreen) {
  const Color ownColour = Color::Hex(0xFDB912);
  button->fill->SetColor(ownColour);
  button->Initialise("Spend", {}, {}, Theme::Custom);
  app.Tap("CTAButton");
  EXPECT_EQ(button->fill->GetColor(), ownColour);
}

TEST_F(CTAButtonTest, FaceAndCaptionSinkOntoTheBase) {
  Vec2 atRest = LabelPosition();
  app.Press("CTAButton");
  EXPECT_NEAR(LabelPosition().y, atRest.y - 8, 0.01);
  EXPECT_FLOAT_EQ(FaceBottom(), 0);
  app.Release();
  EXPECT_NEAR(LabelPosition().y, atRest.y, 0.01);
  EXPECT_FLOAT_EQ(FaceBottom(), 8);
}

TEST_F(CTAButtonTest, IsBackAtRestAfterBeingHiddenWhilePressed) {
  app.Press("CTAButton");
  app.Wait(0.2);
  button->object->SetActive(false);
  app.Release();
  button->object->SetActive(true);
  EXPECT_FLOAT_EQ(FaceBottom(), 8);
  EXPECT_EQ(button->fill->GetColor(), Color::Hex(0x0072E4));
}

TEST_F(CTAButtonTest, ShowsAPadlockAndDoesntSinkWhileLocked) {
  int clicks = 0;
  button->button->onClick.Add(button.Get(), [&] { ++clicks; });
  button->Initialise("Play", {}, {}, Theme::Blue, /*interactable=*/false, /*showLock=*/true);
  EXPECT_TRUE(button->lockIcon->IsActive());
  app.Press("CTAButton");
  app.Wait(0.2);
  EXPECT_FLOAT_EQ(FaceBottom(), 8);
  app.Release();
  EXPECT_EQ(clicks, 0);

  button->SetInteractable(true);
  EXPECT_FALSE(button->lockIcon->IsActive());
  app.Tap("CTAButton");
  EXPECT_EQ(clicks, 1);
}

// Screens show something on entry and hide it on exit. It must also go if the button was locked in between.
TEST_F(CTAButtonTest, ReportsNoEntryButEveryExitWhileLocked) {
  int entries = 0, exits = 0;
  button->onPointerEnter.Add(button.Get(), [&] { ++entries; });
  button->onPointerExit.Add(button.Get(), [&] { ++exits; });
  button->SetInteractable(false);
  app.Tap("CTAButton");
  EXPECT_EQ(entries, 0);
  EXPECT_EQ(exits, 1);
}

TEST_F(CTAButtonTest, InitialiseRemovesThePreviousIcon) {
  button->leftIcon->object->SetActive(true);
  button->Initialise("Play");
  EXPECT_FALSE(button->leftIcon->object->ActiveSelf());
}

TEST(CompositeButtonTest, LooksDisabledAndIgnoresPressesWhileDisabled) {
  AppDriver app;
  auto object = SceneObject::Create("composite", &Stage::Scene());
  auto composite = object->Add<CompositeButton>();
  composite->button = object->Add<Button>();
  composite->back = object->Add<Image>();
  composite->iconCanvas = object->Add<Group>();
  int clicks = 0;
  composite->button->onClick.Add(composite.Get(), [&] { ++clicks; });

  composite->SetEnabled(false);
  EXPECT_EQ(Color32(composite->back->GetColor()), Color32(Color::Hex(0xF0F0F0)));
  EXPECT_FLOAT_EQ(composite->iconCanvas->Opacity(), 0.4f);
  app.TapAt(object->Position());
  EXPECT_EQ(clicks, 0);

  composite->SetEnabled(true);
  app.TapAt(object->Position());
  EXPECT_EQ(clicks, 1);
}

// When it's disabled, a highlighter restores the normal colours. It only knows them after its start.
TEST(MultiObjectButtonHighlighterTest, ChangesNothingIfDisabledBeforeItsStart) {
  AppDriver app;
  auto object = SceneObject::Create("key", &Stage::Scene());
  auto image = object->Add<Image>();
  const Color red(1, 0, 0, 1);
  image->SetColor(red);
  auto highlighter = object->Add<MultiObjectButtonHighlighter>();
  highlighter->buttonObject = object;
  highlighter->SetEnabled(false);
  EXPECT_EQ(image->GetColor(), red);
}
