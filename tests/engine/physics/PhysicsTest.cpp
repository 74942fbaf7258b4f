#include <cmath>

#include "engine/SmallStage.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace {
struct PhysicsTest : SmallStage {
  // The floor's top edge is at y = 0. Things without a size are 100 × 100, so they come to rest at y = 50.
  const std::string floor = R"(<object name="floor" at="0 -50" size="4000 100" collider="box"/>)";
  std::string heard;

  Ref<RigidBody> Body(std::string_view name = "thing") { return Get<RigidBody>(name); }
  Vec2 Place(std::string_view name = "thing") { return Stage::Find(name)->AnchoredPosition(); }
  // Writes "+floor " when the body touches the floor, and "-floor " when it leaves it.
  void Listen(const Ref<RigidBody>& body) {
    auto note = [this](const char* sign, const Contact& contact) {
      heard += sign + (contact.other ? contact.other->name : "?") + " ";
    };
    body->onContactStart.Add(body.Get(), [note](const Contact& contact) { note("+", contact); });
    body->onContactEnd.Add(body.Get(), [note](const Contact& contact) { note("-", contact); });
  }
};
}  // namespace

TEST_F(PhysicsTest, GravityAndVelocityAreInWorldUnits) {
  struct {
    float worldUnit, gravityScale, speed;
  } cases[] = {{100, 1, 5}, {10, 9.81f, 80}, {1, 100, 1000}, {1, -20, 0}};
  for (auto [worldUnit, gravityScale, speed] : cases) {
    Show(R"(<object name="thing" body="dynamic" collider="box"/>)", worldUnit);
    Body()->gravityScale = gravityScale;
    Body()->SetVelocity({speed, 0});
    Wait(1);
    EXPECT_NEAR(Place().x, speed * worldUnit, speed * worldUnit * 0.05f + 1) << worldUnit;
    EXPECT_NEAR(Place().y / (-9.81f / 2 * gravityScale * worldUnit), 1, 0.07) << worldUnit;
    EXPECT_NEAR(Body()->Velocity().y / (-9.81f * gravityScale), 1, 0.03) << worldUnit;
  }
}

TEST_F(PhysicsTest, BodyMovesSmoothlyAndCostsNothingAtRest) {
  Show(floor + R"(<object name="thing" at="0 300" body="dynamic" velocity="3 0" collider="box"/>)");
  const float canvasUnitsPerFrame = 3 * 100 / 60.f;  // the velocity is in world units of 100 canvas units
  Wait(0.1);
  for (int frame = 0; frame < 12; frame++) {
    const float xBefore = Place().x;
    Wait(1 / 60.0);
    EXPECT_NEAR(Place().x - xBefore, canvasUnitsPerFrame, 0.1);
  }
  Stage::ConsumeRedrawRequest();
  EXPECT_LT(FrameLoop::SecondsUntilNextWork(), 0.02);

  Wait(4);
  EXPECT_NEAR(Place().y, 50, 2) << "it should be on the floor";
  EXPECT_TRUE(Body()->IsAsleep());
  EXPECT_EQ(DrawingsIn(1), 0);
  EXPECT_GT(FrameLoop::SecondsUntilNextWork(), 0.1);
}

TEST_F(PhysicsTest, BodyAtRestFallsIfItsFloorDisappears) {
  Show(floor + R"(<object name="thing" at="0 60" body="dynamic" collider="box"/>)");
  Wait(2);
  EXPECT_TRUE(Body()->IsAsleep());
  Stage::Find("floor")->SetAnchoredPosition({0, -250});  // 200 lower
  Wait(2);
  EXPECT_NEAR(Place().y, 50 - 200, 2);
}

TEST_F(PhysicsTest, BodiesComeToRestOnTheirColliders) {
  pictures["lowerHalfClear"] = Svg(R"(<rect width="100" height="50"/>)");
  // Things are 100 × 100 units if they have no size, and fall from a height of 300.
  struct {
    const char *what, *thing;
    float height;  // of the thing's pivot, which is its centre by default
  } cases[] = {
      {"a small circle", R"(collider="circle" colliderRadius="20"/>)", 20},
      {"twice as large", R"(collider="box" scale="2"/>)", 100},
      {"only the object is scaled", R"(collider="box" scale="2" keepsSize="yes"/>)", 50},
      {"the transparent lower half sinks into the floor",
       R"(collider="outline" picture="lowerHalfClear" pivot="0.5 0" size="100 200"/>)", -100},
      {"a square picture in the middle of a high object",
       R"(collider="outline" picture="lowerHalfClear" pivot="0.5 0" size="100 200" keepAspect="yes"/>)", -100},
      {"a collider on a child", R"(><object at="0 -80" collider="box"/></image>)", 130},
      {"the child's collider is off", R"(collider="box"><object at="0 -80" collider="box" colliderOn="no"/></image>)",
       50},
      {"not simulated, so it doesn't fall", R"(collider="box" simulated="no"/>)", 300},
      {"in a bowl made of lines",
       R"(collider="circle"/><object collider="line" colliderPoints="-200 200 -200 100 200 100 200 200"/>)", 150},
      {"so fast that it could jump over the line",
       R"(collider="circle" velocity="0 -90"/><object collider="line" colliderPoints="-200 100 200 100"/>)", 150},
  };
  for (auto [what, thing, height] : cases) {
    Show(floor + R"(<image name="thing" at="0 300" body="dynamic" )" + thing);
    Wait(3);
    EXPECT_NEAR(Place().y, height, 3) << what;
  }
}

TEST_F(PhysicsTest, MassAndDampingAffectMotion) {
  const float width = 20, height = 10;  // of the box, in world units
  struct {
    const char* attributes;
    float mass, damping, spinDamping;
  } cases[] = {{R"(mass="2" spinDamping="0")", 2, 0, 0},
               {R"(massFromArea="yes" spinDamping="0")", width * height, 0, 0},
               {R"(mass="2" damping="1" spinDamping="2")", 2, 1, 2}};
  for (auto [attributes, mass, damping, spinDamping] : cases) {
    Show(R"(<object name="thing" size="200 100" collider="box" body="dynamic" gravityScale="0" )" +
             std::string(attributes) + "/>",
         /*worldUnit=*/10);
    Body()->AddImpulse({200, 0});
    Body()->AddAngularImpulse(100);
    Wait(1);

    // Damping slows the body down exponentially.
    const float speed = 200 / mass * std::exp(-damping);
    EXPECT_NEAR(Body()->Velocity().x / speed, 1, 0.05) << attributes;
    const float inertia = mass * (width * width + height * height) / 12;
    const float degreesPerRadian = 57.3f;
    const float spin = 100 / inertia * degreesPerRadian * std::exp(-spinDamping);
    EXPECT_NEAR(Body()->Spin() / spin, 1, 0.05) << attributes;
  }
}

TEST_F(PhysicsTest, BallBouncesBackWithPartOfItsSpeed) {
  Show(floor + R"(<object name="thing" at="0 100" collider="circle" body="dynamic" gravityScale="0" bounce="0.5"
                          velocity="0 -8"/>)");
  Wait(0.5);
  EXPECT_NEAR(Body()->Velocity().y, 8 * 0.5, 0.1);
}

TEST_F(PhysicsTest, LowCentreOfMassTurnsABodyUpright) {
  Show(floor + R"(<object name="thing" at="0 50" angle="80" collider="circle" body="dynamic" spinDamping="3"/>)");
  Body()->centreOfMass = Vec2(0, -0.3f);
  Wait(10);
  EXPECT_NEAR(std::remainder(Body()->object->Rotation(), 360), 0, 5);
}

TEST_F(PhysicsTest, CodeCanHoldABodyAndLetItGo) {
  Show(floor + R"(<object name="thing" at="0 300" body="static" collider="box"/><object name="hand" at="500 0"/>)");
  Wait(0.5);
  EXPECT_EQ(Place(), Vec2(0, 300));

  // The hand holds the thing above the floor, and then lets it go.
  Ref<SceneObject> thing = Body()->object;
  Body()->body = BodyKind::Kinematic;
  thing->SetParent(Stage::Find("hand").Get());
  thing->SetAnchoredPosition({0, 400});
  Wait(0.5);
  EXPECT_EQ(Place(), Vec2(0, 400));

  Body()->body = BodyKind::Dynamic;
  Wait(2);
  EXPECT_NEAR(Distance(Place(), {0, 50}), 0, 2) << "it should be on the floor, and not have moved sideways";
}

TEST_F(PhysicsTest, CollidersShrinkWithTheirRoom) {
  Show(R"(<object name="room">)" + floor +
           R"(<object name="thing" size="100 100" at="0 60" body="dynamic" collider="box"/></object>)",
       /*worldUnit=*/100);
  Wait(2);
  EXPECT_NEAR(Get<Collider>("thing")->Bounds().height, 1, 0.01) << "in world units";
  Stage::Find("room")->SetScale(0.5f);
  Wait(2);
  EXPECT_NEAR(Distance(Place(), {0, 50}), 0, 4) << "within the room, everything stays where it was";
  EXPECT_NEAR(Get<Collider>("thing")->Bounds().height, 0.5, 0.01) << "half as high as before";
}

TEST_F(PhysicsTest, ThingOnlyFallsWhileItHasABody) {
  Show(floor + R"(<object name="thing" at="0 60" body="dynamic" collider="box"/>)");
  Wait(2);
  const Ref<SceneObject> thing = Body()->object;
  Destroy(Body());
  thing->SetAnchoredPosition({0, 200});
  Wait(0.5);
  EXPECT_EQ(Place().y, 200);

  thing->Add<RigidBody>();
  Wait(2);
  EXPECT_NEAR(Place().y, 50, 4);
}

TEST_F(PhysicsTest, ContactsAreReportedOncePerPairOfObjects) {
  Show(floor + R"(<object name="thing" at="0 100" body="dynamic">
                    <object at="-80 0" collider="box"/><object at="80 0" collider="box"/></object>)");
  Listen(Body());
  int stays = 0;
  Body()->onContactStay.Add(Body().Get(), [&](const Contact&) { stays++; });
  Wait(2);
  EXPECT_GT(stays, 10);
  stays = 0;
  Wait(1);
  EXPECT_EQ(stays, 0) << "asleep";

  Body()->object->SetScale(1.01f);  // recreates its shapes
  Wait(1);
  EXPECT_EQ(heard, "+floor ");

  Body()->AddImpulse({0, 3});  // jumps, and lands again
  Wait(2);
  Destroy(Stage::Find("floor"));  // its name is then unknown
  Wait(0.1);
  EXPECT_EQ(heard, "+floor -floor +floor -? ");
}

TEST_F(PhysicsTest, ContactHandlerCanDestroyBothObjects) {
  Show(R"(<object name="thing" at="0 120" body="dynamic" collider="box"/>
          <object name="pot" body="static" collider="box"/>)");
  Listen(Body("pot"));
  Body()->onContactStart.Add(Body().Get(), [&](const Contact& contact) {
    Destroy(contact.other);
    Destroy(Stage::Find("thing"));
  });
  Wait(1);
  EXPECT_FALSE(Stage::Find("thing") || Stage::Find("pot"));
  EXPECT_EQ(heard, "");
}

// The corners go round the piece anticlockwise.
static bool Covers(const ConvexPiece& piece, Vec2 point) {
  for (size_t i = 0; i < piece.size(); i++) {
    const Vec2 corner = piece[i];
    const Vec2 nextCorner = piece[(i + 1) % piece.size()];
    const bool isOutside = Cross(nextCorner - corner, point - corner) < -1e-5f;
    if (isOutside) return false;
  }
  return true;
}

TEST_F(PhysicsTest, OutlineCoversTheOpaquePartsWithSmallConvexPieces) {
  // Areas and points are fractions of the picture, with y pointing up.
  struct {
    const char *what, *shapes;
    float area;
    Vec2 inside, outside;
  } cases[] = {
      {"a ring, which is filled",
       R"(<circle cx="50" cy="50" r="40" fill="none" stroke="red" stroke-width="10"/>)",
       0.636f,
       {.5f, .5f},
       {.1f, .1f}},
      {"a U", R"(<path d="M0 0H20V80H80V0H100V100H0Z"/>)", 0.52f, {.5f, .1f}, {.5f, .6f}},
      {"two squares, and a dot that is too small to count",
       R"(<rect width="30" height="30"/><rect x="70" width="30" height="30"/>
          <rect x="50" y="90" width="2" height="2"/>)",
       0.18f,
       {.9f, .9f},
       {.51f, .09f}},
      {"two squares that touch at a corner",
       R"(<rect width="50" height="50"/><rect x="50" y="50" width="50" height="50"/>)",
       0.5f,
       {.8f, .2f},
       {.2f, .2f}},
      {"a thin line", R"(<path d="M5 95L95 5" stroke="red" stroke-width="3"/>)", 0.04f, {.5f, .5f}, {.4f, .6f}},
  };
  for (auto [what, shapes, area, inside, outside] : cases) {
    SCOPED_TRACE(what);
    const std::vector<ConvexPiece> pieces = NormalisedOutlinePieces(Svg(shapes));
    float totalArea = 0;
    for (const ConvexPiece& piece : pieces) {
      EXPECT_LE(piece.size(), 8u);
      const bool isConvex = std::ranges::all_of(piece, [&](Vec2 corner) { return Covers(piece, corner); });
      EXPECT_TRUE(isConvex);
      totalArea += Contours::AreaOf(piece);
    }
    EXPECT_NEAR(totalArea, area, 0.025);

    auto isCovered = [&](Vec2 point) {
      return std::ranges::any_of(pieces, [&](const ConvexPiece& piece) { return Covers(piece, point); });
    };
    EXPECT_TRUE(isCovered(inside));
    EXPECT_FALSE(isCovered(outside));
  }
  EXPECT_TRUE(NormalisedOutlinePieces(Picture::Blank("clear", 10, 10)).empty());
}

// Box2D aborts the program if a shape is too thin, so the ball grows from a flat line through every thickness.
TEST_F(PhysicsTest, BodyCanGrowFromZeroHeight) {
  pictures["ball"] = Svg(R"(<circle cx="50" cy="50" r="50"/>)");
  Show(floor + R"(<image name="thing" at="0 300" picture="ball" body="dynamic" collider="outline"/>)");
  for (float height = 0; height < 1; height = height * 1.5f + 0.0005f) {
    Body()->object->SetScale(Vec2(1, height));
    Wait(1 / 30.0);
  }
  Body()->object->SetScale(1);
  Wait(3);
  EXPECT_NEAR(Place().y, 50, 4) << "the whole ball should be on the floor";
}
