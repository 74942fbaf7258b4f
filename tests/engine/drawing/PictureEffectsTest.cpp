#include "engine/SmallStage.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/GreyOut.h"
#include "engine/drawing/graphics/Lens.h"
#include "engine/scenes/Screenshot.h"
#include "support/AppDriver.h"

using PictureEffects = SmallStage;

TEST_F(PictureEffects, GreyOutBlendsTowardsGreyAndKeepsOpacity) {
  pictures["svg"] = Svg(R"(<rect width="50" height="100" fill="#f00"/>)");
  pictures["pixels"] = Picture::Blank("pixels", 4, 4, {255, 0, 0});
  pictures["white"] = Picture::Blank("white", 4, 4, {255, 255, 255});
  const uint32_t red = 0xFF0000;
  const uint32_t greyOfRed = 0x4C4C4C;  // red has 30 % of white's brightness
  struct {
    const char* attributes;
    uint32_t rgb;
    const char* what;
  } cases[] = {{R"(picture="svg" greyOut="1")", greyOfRed, "grey"},
               {R"(picture="svg" greyOut="0")", red, "unchanged"},
               {R"(picture="pixels" greyOut="0.5")", 0xA62626, "between red and grey"},
               {R"(picture="pixels" greyOut="0.5" color="#FFFFFF80")", 0xD29292, "the same, half transparent on white"},
               {R"(picture="white" greyOut="1" color="#FF0000")", greyOfRed, "a white picture that is coloured red"}};
  for (auto [attributes, rgb, what] : cases) {
    Show(std::string(R"(<image name="it" )") + attributes + "/>");
    EXPECT_TRUE(Looks(Tree().TakeScreenshot().Pixel(25, 50), rgb)) << what;
  }
  Get<GreyOut>("it")->SetEnabled(false);
  EXPECT_TRUE(Looks(Tree().TakeScreenshot().Pixel(25, 50), red)) << "disabled";
}

TEST_F(PictureEffects, ShineSweepsOnceAndReportsItsProgress) {
  Show(R"(<image name="it" component="Shine" repeats="no" size="80 80" color="#0000FF"/>)");
  const Ref<Shine> shine = Get<Shine>("it");
  Wait(2);
  EXPECT_EQ(shine->Progress(), 0);

  shine->Play();
  Wait(0.5);
  EXPECT_NEAR(shine->Progress(), 0.5f, 0.01f);
  const Picture screen = Tree().TakeScreenshot();
  EXPECT_GT(screen.Pixel(50, 50).r, 100) << "the shine is over the middle";
  EXPECT_EQ(screen.Pixel(12, 50).r, 0);

  Wait(0.6);
  EXPECT_EQ(shine->Progress(), 0);
}

// Each pass takes a second, and the pause after it two.
TEST_F(PictureEffects, ShineThatStartsAgainDuringItsPauseDoesntShineTwiceAsOften) {
  for (const bool isShownAgain : {false, true}) {
    Show(R"(<shape name="it" component="Shine"/>)");
    const Ref<Shine> shine = Get<Shine>("it");
    Wait(1.5);
    if (isShownAgain) {
      shine->object->SetActive(false);
      shine->object->SetActive(true);
    } else {
      shine->Play();
    }
    Wait(2);
    EXPECT_EQ(shine->Progress(), 0) << "the new pass ended a second ago";
    Wait(1.5);
    EXPECT_GT(shine->Progress(), 0);
  }
}

TEST_F(PictureEffects, LensOnlyEnlargesWhatIsBehindIt) {
  pictures["stripe"] = Svg(R"(<rect x="55" width="5" height="100" fill="#f00"/>)");
  Show(R"(<image picture="stripe"/><lens name="lens" size="60 60" zoom="2"/>
          <image at="-10 0" size="4 4" color="#0000FF"/>)");
  Wait(0.5);
  Picture screen = Tree().TakeScreenshot();
  struct {
    int x, y;
    uint32_t rgb;
    const char* why;
  } cases[] = {{60, 50, 0xFF0000, "enlarged, with a sharp edge"},
               {69, 50, 0xFF0000, "enlarged"},
               {59, 50, 0xFFFFFF, "the stripe itself is covered"},
               {57, 90, 0xFF0000, "outside"},
               {68, 77, 0xFFFFFF, "the lens is round"},
               {40, 50, 0x0000FF, "in front"},
               {30, 50, 0xFFFFFF, "what is in front is not enlarged"}};
  for (auto [x, y, rgb, why] : cases) EXPECT_TRUE(Looks(screen.Pixel(x, y), rgb)) << why;

  Wait(1 / 60.0);
  Tree().Draw();
  EXPECT_FALSE(Stage::NeedsRedraw()) << "being enlarged doesn't count as a change";
}

TEST_F(PictureEffects, LargeDrawingIsOnlyRenderedAgainOnceItStopsMoving) {
  pictures["map"] = Svg(R"(<rect width="50" height="100" fill="#f00"/>)");
  Show(R"(<image name="map" picture="map" size="600 600"/>)");
  FrameLoop::SetDrawCallback([&] {
    drawings++;
    Tree().Draw();
  });
  Wait(0.5);
  const int texturesBefore = Tree().GetRenderer().TexturesCreatedOutsideAtlas();

  for (float scale = 1.05f; scale < 3; scale += 0.05f) {
    Stage::Find("map")->SetScale(scale);
    Wait(1 / 30.0);
  }
  for (float x = 0; x < 20; ++x) {
    Stage::Find("map")->SetLocalPosition({x, 0});
    Wait(1 / 30.0);
  }
  EXPECT_EQ(Tree().GetRenderer().TexturesCreatedOutsideAtlas(), texturesBefore);

  Wait(0.5);
  while (Tree().GetRenderer().NeedsSharpRedraw()) Wait(1 / 30.0);  // the new texture is made in the background
  EXPECT_EQ(Tree().GetRenderer().TexturesCreatedOutsideAtlas(), texturesBefore + 1);
  EXPECT_TRUE(Looks(Tree().TakeScreenshot().Pixel(45, 50), 0xFF0000));
  EXPECT_EQ(DrawingsIn(0.5), 0);
}

// Large opaque shapes take a faster way to the screen, without blending.
TEST_F(PictureEffects, LargeOpaqueShapesKeepTheirOrderAndSmoothEdges) {
  pictures["blue"] = Svg(R"(<rect width="100" height="100" fill="#00f"/>)");
  pictures["holed"] = Svg(R"(<rect width="100" height="45" fill="#00f"/>)");
  const std::pair<std::string, uint32_t> cases[] = {{R"(<shape color="#0000FF")", 0x0000FF},
                                                    {R"(<image picture="blue")", 0x0000FF},
                                                    {R"(<image picture="holed")", 0xFF0000},
                                                    {R"(<shape color="#0000FF80")", 0x7F0080}};
  for (const auto& [largeShape, rgb] : cases) {
    // The large shape covers the right half of a red one, up to the middle of a pixel. There's a green one on top.
    Show(R"(<shape size="100 100" color="#FF0000"/>)" + largeShape + R"( size="300 300" at="150.5 0"/>)" +
         R"(<shape size="10 10" at="40 0" color="#00FF00"/>)");
    const Picture screen = Tree().TakeScreenshot();
    EXPECT_TRUE(Looks(screen.Pixel(70, 50), rgb)) << largeShape;
    EXPECT_TRUE(Looks(screen.Pixel(90, 50), 0x00FF00)) << largeShape;
    const uint32_t red = rgb >> 16;
    EXPECT_NEAR(screen.Pixel(50, 50).r, (255 + red) / 2, 4) << largeShape << ": the edge isn't smooth";
  }
}

TEST_F(PictureEffects, OnlyTheLatestLargeDrawingsAreCached) {
  // Draws the picture with this number, and returns how many textures were created for it.
  auto drawLargePicture = [&](int number) {
    const std::string name = std::to_string(number);
    pictures.try_emplace(name, Svg(R"(<rect width="50" height="100" fill="#f00"/>)"));
    Show(R"(<image size="1000 1000" picture=")" + name + R"("/>)");
    const int texturesBefore = Tree().GetRenderer().TexturesCreatedOutsideAtlas();
    Tree().Draw();
    return Tree().GetRenderer().TexturesCreatedOutsideAtlas() - texturesBefore;
  };
  for (int number = 0; number < 6; ++number) drawLargePicture(number);
  EXPECT_EQ(drawLargePicture(4), 0) << "it was drawn recently, so it must still be in the cache";
  EXPECT_EQ(drawLargePicture(0), 1) << "it's the oldest, so it must have been evicted";
}

TEST(ScreenshotAsJpeg, ShowsTheScreen) {
  AppDriver app("", Window::Kind::Offscreen);
  app.App().GetSceneRenderer().background = Color::Hex(0x0000FF);
  const std::string bytes = ScreenshotAsJpeg(75);
  const std::string_view startOfJpeg = "\xFF\xD8", endOfJpeg = "\xFF\xD9";
  EXPECT_TRUE(bytes.starts_with(startOfJpeg) && bytes.ends_with(endOfJpeg));

  const Picture screen = Picture::FromBytes("screen", bytes);
  EXPECT_EQ(screen.Width(), 1280);
  const Color32 pixel = screen.Pixel(600, 300);
  EXPECT_TRUE(pixel.b > 240 && pixel.r < 15) << "it isn't blue";
}

TEST(ScreenshotAsJpeg, IsBlankWithoutGraphics) {
  AppDriver app;
  const Picture blank = Picture::FromBytes("blank", ScreenshotAsJpeg(75));
  ASSERT_TRUE(blank);
  EXPECT_EQ(blank.Pixel(5, 5), Color32(255, 255, 255));
}
