#include <gtest/gtest.h>

#include <fstream>

#include "engine/drawing/SceneRenderer.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/values/Clock.h"

namespace {

constexpr Color drawingRed(1, 0, 0, 1), drawingBlue(0, 0, 1, 1), drawingWhite(1, 1, 1, 1);

// A white canvas of 100 × 100 units, one pixel each.
class Drawing : public testing::Test {
 protected:
  static void SetUpTestSuite() { window = std::make_unique<Window>("test", 100, 100, Window::Kind::Offscreen); }
  static void TearDownTestSuite() { window.reset(); }
  void SetUp() override {
    Stage::SetSize({100, 100});
    tree = std::make_unique<SceneRenderer>(*window);
  }
  void TearDown() override {
    tree.reset();
    Stage::Clear();
  }

  template <class T>
  Ref<T> Add(Vec2 centre, Vec2 size, SceneObject* parent = &Stage::Scene()) {
    auto object = SceneObject::Create("object", parent);
    object->SetSize(size);
    object->SetPosition(centre);
    return object->Add<T>();
  }
  Ref<Image> AddBox(Vec2 centre, Vec2 size, Color color, SceneObject* parent = &Stage::Scene()) {
    auto image = Add<Image>(centre, size, parent);
    image->SetColor(color);
    return image;
  }
  // Returns the largest difference in any colour channel.
  static int Off(Color32 pixel, Color expectedColor) {
    const Color32 expected = expectedColor;
    return std::max({std::abs(pixel.r - expected.r), std::abs(pixel.g - expected.g), std::abs(pixel.b - expected.b)});
  }

  static std::unique_ptr<Window> window;
  std::unique_ptr<SceneRenderer> tree;
};
std::unique_ptr<Window> Drawing::window;

// A card in a scroll view is rotated and clips everything on it: an upright red picture with a blue shadow, and a text.
class RotatedMaskInAScrollView : public Drawing {
 protected:
  static constexpr float viewWidth = 70;
  static constexpr float cardSize = 60;
  Ref<SceneObject> card, picture;

  void SetUp() override {
    Drawing::SetUp();
    Layouts::SetSource([](const std::string&) -> std::optional<std::string> {
      return R"(<scroll size="70 90"><object name="content" size="70 90">
          <image name="card" size="60 60" angle="30" color="#FFFF00" mask="yes">
            <image name="picture" angle="-30" at="10 10" size="70 20" color="#FF0000" shadow="0 -20 0 #0000FF"/>
            <text angle="-30" at="0 -30" size="200 60" font="body 40" color="#000000" text="MMMM" align="centre"/>
          </image></object></scroll>)";
    });
    Instantiate({"Masks"}, &Stage::Scene());
    card = Stage::Find("card");
    picture = card->Find("picture");
  }
  void TearDown() override {
    Drawing::TearDown();
    Layouts::ClearCache();
  }
  // Returns how far the point is outside the card or the view. Inside both, it's negative.
  float DistanceOutside(Vec2 point) const {
    const Vec2 inCard = card->CanvasToLocal(point);
    const float outsideCard = std::max(std::abs(inCard.x), std::abs(inCard.y)) - cardSize / 2;
    const float outsideView = std::abs(point.x - 50) - viewWidth / 2;
    return std::max(outsideCard, outsideView);
  }
};

}  // namespace

TEST_F(Drawing, NestedMasksClipDrawingAndTouches) {
  auto upright = Add<Mask>({50, 50}, {60, 60});
  auto rotated = Add<Mask>({50, 50}, {60, 60}, upright->object.Get());
  rotated->object->SetRotation(45);
  auto box = AddBox({50, 50}, {200, 200}, drawingRed, rotated->object.Get());

  const Picture picture = tree->TakeScreenshot();
  struct {
    int x, y;
    bool isVisible;
    const char* why;
  } cases[] = {{50, 50, true, "the middle"},
               {22, 50, true, "inside both masks"},
               {15, 50, false, "only inside the rotated mask"},
               {23, 23, false, "only inside the upright mask"}};
  for (auto [x, y, isVisible, why] : cases) {
    EXPECT_EQ(Off(picture.Pixel(x, y), isVisible ? drawingRed : drawingWhite), 0) << why;
    EXPECT_EQ(Input::TopmostObjectAt({float(x), float(y)}) == box->object, isVisible) << why;
  }

  EXPECT_TRUE(rotated->Shows({10, 50})) << "a mask doesn't know that another one hides this point";
  EXPECT_FALSE(rotated->Shows({23, 23}));
}

TEST_F(RotatedMaskInAScrollView, ClipsPicturesShadowsAndTexts) {
  const Picture screen = tree->TakeScreenshot();
  int redPixels = 0, bluePixels = 0, blackPixels = 0;
  for (int y = 0; y < 100; y++) {
    for (int x = 0; x < 100; x++) {
      const Color32 pixel = screen.Pixel(x, y);
      const float distance = DistanceOutside({x + 0.5f, y + 0.5f});
      if (distance > 1) EXPECT_EQ(Off(pixel, drawingWhite), 0) << x << " " << y;
      if (distance > -1) continue;
      redPixels += Off(pixel, drawingRed) == 0;
      bluePixels += Off(pixel, drawingBlue) == 0;
      blackPixels += Off(pixel, Color(0, 0, 0, 1)) == 0;
    }
  }
  EXPECT_GT(redPixels, 300) << "the picture";
  EXPECT_GT(bluePixels, 300) << "its shadow";
  EXPECT_GT(blackPixels, 100) << "the text";
}

TEST_F(RotatedMaskInAScrollView, ClipsTouches) {
  const Vec2 middle = picture->Position();
  EXPECT_EQ(Input::TopmostObjectAt(middle), picture);

  const Vec2 outsideCard = middle + Vec2(28, 8);
  const Vec2 outsideCardAndView = middle + Vec2(34, -8);
  for (Vec2 point : {outsideCard, outsideCardAndView}) {
    EXPECT_TRUE(picture->LocalRect().Contains(picture->CanvasToLocal(point)))
        << "without masks, the picture would be here";
    EXPECT_NE(Input::TopmostObjectAt(point), picture);
  }
}

TEST_F(Drawing, FadedGroupHidesTheEdgesOfOverlappingShapes) {
  auto group = Add<Group>({50, 50}, {100, 100});
  group->SetOpacity(0.5f);
  AddBox({40, 50}, {40, 40}, drawingBlue, group->object.Get());
  AddBox({60, 50}, {40, 40}, drawingRed, group->object.Get());

  const Picture picture = tree->TakeScreenshot();
  const Color halfBlue = Lerp(drawingWhite, drawingBlue, 0.5f);
  const Color halfRed = Lerp(drawingWhite, drawingRed, 0.5f);
  // Checks points to the left of the red box, where it covers the blue one, and to the right of that.
  for (int x : {39, 40, 41, 50, 60, 61, 78}) {
    const Color expected = x < 40 ? halfBlue : halfRed;
    EXPECT_LE(Off(picture.Pixel(x, 50), expected), 1) << "at " << x;
  }
}

TEST_F(Drawing, FadedGroupsMultiplyTheirOpacity) {
  auto outer = Add<Group>({50, 50}, {100, 100});
  outer->SetOpacity(0.5f);
  auto inner = Add<Group>({50, 10}, {20, 10}, outer->object.Get());
  inner->SetOpacity(0.5f);
  AddBox({50, 10}, {20, 10}, drawingRed, inner->object.Get());
  EXPECT_LE(Off(tree->TakeScreenshot().Pixel(50, 10), Lerp(drawingWhite, drawingRed, 0.25f)), 2);
}

TEST_F(Drawing, EdgesAreSmoothOutsideAndSeamlessInside) {
  auto line = Add<Line>({0, 0}, {0, 0});
  line->SetPoints({{10, 20.5f}, {50, 20.5f}, {90, 20.5f}});  // two segments that form one band
  line->SetWidth(10);
  line->SetColor(drawingRed.WithAlpha(0.5f));

  const Picture picture = tree->TakeScreenshot();
  Color halfRed = Lerp(drawingWhite, drawingRed, 0.5f);
  for (int x = 45; x < 55; x++) EXPECT_LE(Off(picture.Pixel(x, 20), halfRed), 1) << "at " << x;
  // The band reaches from 15.5 to 25.5, so it only covers half of these two rows.
  for (int y : {15, 25}) EXPECT_LE(Off(picture.Pixel(50, y), Lerp(drawingWhite, drawingRed, 0.25f)), 3) << "at " << y;
  EXPECT_EQ(Off(picture.Pixel(50, 27), drawingWhite), 0);
}

TEST_F(Drawing, TiledPicturesStaySharp) {
  Picture quarters = Picture::Blank("quarters", 10, 10, drawingBlue);
  for (int y = 5; y < 10; y++) {
    for (int x = 5; x < 10; x++) quarters.SetPixel(x, y, drawingRed);  // top right
  }
  auto image = Add<Image>({50, 50}, {40, 40});
  image->SetPicture(quarters);
  image->SetTiled(true);
  Picture picture = tree->TakeScreenshot();
  for (int copy = 30; copy < 70; copy += 10) {
    EXPECT_EQ(Off(picture.Pixel(copy + 4, copy + 4), drawingBlue), 0);
    EXPECT_EQ(Off(picture.Pixel(copy + 5, copy + 5), drawingRed), 0);
    EXPECT_EQ(Off(picture.Pixel(copy + 5, copy + 4), drawingBlue), 0);
  }
}

TEST_F(Drawing, ChangesToAPicturesPixelsAreDrawn) {
  Picture canvas = Picture::Blank("canvas", 40, 40, drawingWhite);
  Add<Image>({50, 50}, {40, 40})->SetPicture(canvas);
  tree->Draw();
  canvas.SetPixel(0, 39, drawingRed);  // top left
  EXPECT_TRUE(Stage::ConsumeRedrawRequest());
  EXPECT_EQ(Off(tree->TakeScreenshot().Pixel(30, 69), drawingRed), 0);
}

TEST_F(Drawing, GradientHasItsFirstColourAtTheTop) {
  auto box = AddBox({50, 50}, {100, 100}, drawingWhite);
  auto gradient = box->object->Add<Gradient>();
  gradient->SetKeys({{0, drawingRed}, {0.25f, drawingBlue}, {1, drawingBlue}});
  Picture picture = tree->TakeScreenshot();
  EXPECT_LE(Off(picture.Pixel(50, 98), Lerp(drawingRed, drawingBlue, 0.06f)), 6);
  EXPECT_LE(Off(picture.Pixel(50, 87), Lerp(drawingRed, drawingBlue, 0.5f)), 3);
  EXPECT_LE(Off(picture.Pixel(50, 40), drawingBlue), 1);
}

TEST_F(Drawing, GradientShiftedByItsLengthOnlyShowsItsFirstColour) {
  auto box = AddBox({50, 50}, {100, 100}, drawingWhite);
  auto gradient = box->object->Add<Gradient>();
  gradient->SetKeys({{0, drawingRed}, {0.25f, drawingBlue}, {1, drawingBlue}});
  gradient->SetOffset(1);
  EXPECT_LE(Off(tree->TakeScreenshot().Pixel(50, 40), drawingRed), 1);
}

TEST_F(Drawing, SoftShadowIsABlurredCopyOfTheShape) {
  const float softness = 16;
  auto box = AddBox({50, 50}, {40, 40}, drawingRed);
  auto shadow = box->object->Add<Shadow>();
  shadow->SetStyle({{0, -20}, softness, Color(0, 0, 0, 1)});
  const Picture picture = tree->TakeScreenshot();
  // Returns how dark a blurred band between `start` and `end` is at this position.
  auto blurredBand = [&](float position, float start, float end) {
    const float standardDeviation = softness / 2;
    const float spread = standardDeviation * std::sqrt(2.f);
    return (std::erf((position - start) / spread) - std::erf((position - end) / spread)) / 2;
  };
  for (Vec2 point : {Vec2(50, 10), Vec2(50, 5), Vec2(28, 12), Vec2(75, 25), Vec2(80, 3)}) {
    // The box reaches from 30 to 70 both ways, and its shadow is 20 lower.
    const float darkness = blurredBand(point.x + 0.5f, 30, 70) * blurredBand(point.y + 0.5f, 10, 50);
    const Color expected = Lerp(drawingWhite, Color(0, 0, 0, 1), darkness);
    EXPECT_LE(Off(picture.Pixel(int(point.x), int(point.y)), expected), 2) << point.x << " " << point.y;
  }
}

TEST_F(Drawing, OnlyChangesRequestDrawing) {
  auto box = AddBox({50, 50}, {40, 40}, drawingRed);
  tree->Draw();
  EXPECT_FALSE(Stage::ConsumeRedrawRequest());
  box->SetColor(drawingRed);
  EXPECT_FALSE(Stage::ConsumeRedrawRequest());
  box->SetColor(drawingBlue);
  EXPECT_TRUE(Stage::ConsumeRedrawRequest());

  // Something that has moved for several frames is drawn once more at rest.
  for (int i = 1; i <= 3; i++) {
    Clock::BeginFrame(1 / 60.0);
    box->object->SetPosition({50.f + i, 50});
    tree->Draw();
  }
  EXPECT_TRUE(Stage::ConsumeRedrawRequest());
  tree->Draw();
  EXPECT_FALSE(Stage::ConsumeRedrawRequest());
}

TEST_F(Drawing, AFullAtlasMakesRoomInTheNextFrame) {
  Renderer& renderer = tree->GetRenderer();
  constexpr int side = 250;
  std::vector<Color32> pixels(side * side);
  uint64_t storedCount = 0;  // pictures have the keys 1, 2, 3 …
  renderer.Begin(drawingWhite);
  while (renderer.Store(storedCount + 1, side, side, pixels.data())) storedCount++;
  EXPECT_GT(storedCount, 50u);
  EXPECT_TRUE(renderer.Find(1)) << "pictures used in this frame must stay";
  renderer.End();

  renderer.Begin(drawingWhite);
  EXPECT_TRUE(renderer.Store(storedCount + 1, side, side, pixels.data()));
  renderer.End();
}

TEST(Picture, ReadsPngAndSvgButNothingElse) {
  Picture drawn = Picture::Blank("drawn", 3, 2, drawingRed);
  drawn.SetPixel(0, 0, Color(0, 1, 0, 0.5f));  // bottom left
  const std::string path = testing::TempDir() + "/picture.png";
  ASSERT_TRUE(SavePng(path, 3, 2, drawn.Shared()->Rows()));
  std::ifstream file(path, std::ios::binary);
  const std::string png(std::istreambuf_iterator<char>(file), {});
  const Picture read = Picture::FromBytes("read", png);
  ASSERT_TRUE(read);
  EXPECT_EQ(read.Pixel(0, 0), drawn.Pixel(0, 0));
  EXPECT_EQ(read.Pixel(0, 1), Color32(drawingRed));

  Picture svg = Picture::FromBytes("svg",
                                   "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 40 20'>"
                                   "<rect width='20' height='20' fill='#0000ff'/></svg>");
  EXPECT_EQ(svg.Size(), Vec2(40, 20));
  EXPECT_EQ(svg.Pixel(10, 10), Color32(drawingBlue));
  EXPECT_EQ(svg.Pixel(30, 10).a, 0);

  for (const char* bytes : {"", "hello", "\x89PNG\r\n\x1a\n broken", "<svg", "<svg viewBox='0 0 1e9 1e9'></svg>"}) {
    EXPECT_FALSE(Picture::FromBytes("bad", bytes)) << bytes;
  }
}

TEST(Picture, PaintedDrawingKeepsItsPixelsEvenIfItsSizeIsNotWhole) {
  Picture drawing = Picture::FromBytes("svg",
                                       "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4.4 2'>"
                                       "<rect width='4.4' height='2' fill='#0000ff'/></svg>");
  drawing.SetPixel(0, 0, drawingRed);
  std::vector<Color32> expected = drawing.Shared()->Rows();
  std::ranges::transform(expected, expected.begin(), Premultiplied);
  EXPECT_EQ(drawing.Shared()->Copy(drawing.Width(), drawing.Height()), expected);
}

TEST(Picture, HasNoPixelsOutsideItsEdges) {
  Picture red = Picture::Blank("red", 3, 2, drawingRed);
  EXPECT_EQ(red.Pixel(3, 0).a, 0);
  red.SetPixel(7, -1, drawingBlue);
  for (int y = 0; y < 2; y++) {
    for (int x = 0; x < 3; x++) EXPECT_EQ(red.Pixel(x, y), Color32(drawingRed)) << x << " " << y;
  }
}

TEST(Image, OnlyCatchesTouchesWhereItIsOpaqueEnough) {
  auto object = SceneObject::Create("image");
  object->SetSize({20, 20});
  auto image = object->Add<Image>();
  Picture oneQuarter = Picture::Blank("quarter", 2, 2);
  oneQuarter.SetPixel(1, 0, drawingRed);  // bottom right
  image->SetPicture(oneQuarter);
  EXPECT_TRUE(image->CatchesTouchAt({-5, -5}));
  image->SetMinTouchOpacity(0.5f);
  EXPECT_FALSE(image->CatchesTouchAt({-5, -5}));
  EXPECT_TRUE(image->CatchesTouchAt({5, -5}));
  EXPECT_FALSE(image->CatchesTouchAt({15, -5}));
  Destroy(object);
}

TEST(Effects, AreReadFromLayoutFiles) {
  ShadowStyle shadow;
  ParseFieldValue("0 -16 48 #003D4C80", shadow);
  EXPECT_EQ(shadow.distance, Vec2(0, -16));
  EXPECT_EQ(shadow.softness, 48);
  EXPECT_EQ(Color32(shadow.color), Color32(0, 0x3D, 0x4C, 0x80));

  std::vector<GradientKey> keys;
  ParseFieldValue("#FF0000, 0.25 #FFFFFF,#0000FF", keys);
  ASSERT_EQ(keys.size(), 3u);
  EXPECT_EQ(keys[1], (GradientKey{0.25f, drawingWhite}));
  EXPECT_EQ(keys[2], (GradientKey{1, drawingBlue}));

  OutlineStyle outline;
  for (const char* bad : {"", "nothing known", "1 2 3", "1 2 3 4"}) {
    EXPECT_THROW(ParseFieldValue(bad, shadow), ValueError) << bad;
  }
  for (const char* bad : {"", "4", "red 4"}) EXPECT_THROW(ParseFieldValue(bad, outline), ValueError) << bad;
  for (const char* bad : {"", ",", "#FF0000,"}) EXPECT_THROW(ParseFieldValue(bad, keys), ValueError) << bad;
}

TEST_F(Drawing, PartialRedrawLooksLikeAFullRedraw) {
  AddBox({50, 50}, {90, 90}, drawingBlue.WithAlpha(0.5f));
  auto faded = Add<Group>({50, 50}, {100, 100});
  faded->SetOpacity(0.5f);
  auto small = AddBox({12, 12}, {10, 10}, drawingRed, &*faded->object);
  AddBox({6, 6}, {10, 10}, drawingBlue, &*faded->object);    // overlaps the small box
  AddBox({80, 80}, {10, 10}, drawingBlue, &*faded->object);  // far from it

  auto move = [&] { small->object->SetPosition({40, 14}); };
  auto recolour = [&] { small->SetColor(drawingWhite); };
  auto changeNothing = [] {};
  auto hide = [&] { small->object->SetActive(false); };
  const std::function<void()> changes[] = {move, recolour, changeNothing, hide};
  for (const auto& change : changes) {
    tree->Draw();
    change();
    tree->RenderFrame();
    for (const Rect& area : tree->GetRenderer().RedrawnAreas())
      EXPECT_LT(area.height, 50) << "more is redrawn than the changes near the bottom";

    const Picture partial = window->TakeScreenshot();
    const Picture full = tree->TakeScreenshot();
    for (int i = 0; i < 100 * 100; ++i) ASSERT_LE(Off(partial.Shared()->Rows()[i], full.Shared()->Rows()[i]), 2) << i;
  }
}
