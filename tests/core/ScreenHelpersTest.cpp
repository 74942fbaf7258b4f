#include "CoreFixture.h"
#include "core/colours/Themes.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Stage.h"
#include "engine/overlap/Area.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/widgets/Button.h"

struct ScreenHelpers : CoreFixture {
  static constexpr int canvasUnitsPerWorldUnit = 10;
  void SetUp() override { Stage::SetScene(SceneObject::Create("Scene"), canvasUnitsPerWorldUnit); }
  void TearDown() override {
    Stage::Clear();
    Layouts::ClearCache();
    Layouts::SetSource({});
  }
  // Returns an object of 100 by 100 canvas units.
  Ref<SceneObject> Make(Vec2 position) {
    Ref<SceneObject> object = SceneObject::Create("object", &Stage::Scene());
    object->SetPosition(position);
    return object;
  }
  Ref<SceneObject> Load(std::string layout) {
    Layouts::ClearCache();
    Layouts::SetSource([layout](auto&) { return layout; });
    return Instantiate(Template{"Test"}, &Stage::Scene());
  }
};

TEST_F(ScreenHelpers, ObjectsTouchIfTheirAreasOverlapOrTheyAreClose) {
  // Without areas, objects touch if their centres are less than 15 world units apart, which are 150 canvas units here.
  const Ref<SceneObject> object = Make({0, 0});
  const Ref<SceneObject> near = Make({149, 0});
  const Ref<SceneObject> far = Make({150, 0});
  EXPECT_TRUE(Util::Intersects(*object, *near));
  EXPECT_FALSE(Util::Intersects(*object, *far));

  // Areas are as large as their objects, so these two only meet at a corner.
  const Ref<SceneObject> diagonal = Make({100, 100});
  for (const Ref<SceneObject>& each : {object, near, diagonal}) each->Add<Area>();
  EXPECT_TRUE(Util::Intersects(*object, *diagonal));
  EXPECT_FALSE(Util::Intersects(*object, *near));
}

TEST_F(ScreenHelpers, MissingAreaIsLoggedOnceAndNotInEveryFrameOfADrag) {
  ScopedProductSettings development("maths", ScopedProductSettings::Development);
  CollectedLog log;
  const Ref<SceneObject> object = Make({0, 0});
  const Ref<SceneObject> other = Make({100, 0});
  object->name = "piece";
  for (int frame = 0; frame < 2; ++frame) Util::Intersects(*object, *other);
  EXPECT_EQ(log.warnings.size(), 1u);
}

TEST_F(ScreenHelpers, PointOnTheEdgeOfAnObjectIsNotInside) {
  const Ref<SceneObject> object = Make({0, 0});
  constexpr float rightEdge = 5, justInside = 4.9f;  // in world units, which are ten canvas units
  object->Add<Area>();
  EXPECT_TRUE(Util::IsPointWithinObjectBounds({justInside, justInside}, *object));
  EXPECT_FALSE(Util::IsPointWithinObjectBounds({rightEdge, 0}, *object));
}

TEST_F(ScreenHelpers, PointCanBeInsideAnObjectWithoutAnArea) {
  const Ref<SceneObject> object = Make({150, 0});
  EXPECT_TRUE(Util::IsPointWithinObjectBounds(object->PositionInWorldUnits(), *object));
}

TEST_F(ScreenHelpers, AllAnswersUseTheFontSizeThatFitsTheLongest) {
  Ref<SceneObject> answers = Load(R"xml(<object>
    <object><text name="label" size="300 100" font="body 80" shrinkTo="20" text="7"/></object>
    <object><text name="label" size="300 100" font="body 80" shrinkTo="20" text="a rather long answer"/></object>
    <object><text name="label" size="300 100" font="body 80" shrinkTo="20"/>
            <formula name="formula" size="300 100" text="\nunitosemibold \(\cfrac {1}{2}\)"/></object>
  </object>)xml");
  const int size = Util::SetFontSizeToSmallestInChildren(*answers);
  EXPECT_GT(size, 20);
  EXPECT_LT(size, 60);
  for (const Ref<Text>& label : answers->GetAllInSubtree<Text>(true)) EXPECT_EQ(label->EffectiveFontSize(), size);
  EXPECT_EQ(answers->GetInSubtree<FormulaText>()->FontSize(), size);
  EXPECT_FALSE(answers->Child(2)->Find("label")->IsActive()) << "this answer shows its formula instead";

  // When the texts get shorter, the font can grow again.
  answers->Child(1)->GetInSubtree<Text>()->SetText("8");
  EXPECT_EQ(Util::SetFontSizeToSmallestInChildren(*answers), 80);
}

TEST_F(ScreenHelpers, ThemeColoursTheComponentsOfItsObject) {
  Package({"text kelvramathsTheme", "text kelvraenglishTheme", "text kelvratablesTheme", "text kelvraspellTheme"});
  Store(packaged.path / "text", R"({"headerBackground": "#773DBD", "saveChangesButton": "#0072E4"})");
  ScopedProductSettings english("english");
  // The components of the last object have nothing to colour there, which mustn't be a problem.
  Ref<SceneObject> screen = Load(R"(<object>
    <image name="header" component="KelvraUIImage" imageType="headerBackground"/>
    <image name="icon" component="KelvraUIImage" imageType="drawerIcon"/>
    <object name="empty" component="KelvraUIButton KelvraUIImage KelvraUIOutline KelvraUIShape"/>
  </object>)");
  EXPECT_EQ(screen->Find("header")->Get<Image>()->GetColor(), Color::Hex(0x773DBD));
  EXPECT_EQ(screen->Find("icon")->Get<Image>()->GetColor(), BrandColor::DarkBlue) << "the theme has no colour for it";
}

TEST_F(ScreenHelpers, UnknownColourOfAThemeIsItsDefaultColour) {
  CollectedLog log;
  KelvraUIData theme{.defaultColor = BrandColor::Red};
  EXPECT_EQ(theme.GetColorFromTag("footer"), BrandColor::Red);
  EXPECT_EQ(log.errors.size(), 1u);
}
