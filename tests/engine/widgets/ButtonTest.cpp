#include "WidgetsTest.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

namespace {
class ButtonTestCard : public Component {
 public:
  Ref<Text> title;
  Ref<Button> ok;
  std::vector<Ref<SceneObject>> stars;
  void Finish() {
    title->SetText(title->GetText() + "!");
    for (auto& star : stars) star->SetActive(false);
  }
  FIELDS(title, ok, stars)
  ACTIONS(Finish)
};
COMPONENT(ButtonTestCard)

struct ButtonFixture : WidgetFixture {
  int clicks = 0;
  Ref<Button> Make(const std::string& attributes) {
    auto button = Show("<object component='Button Image' " + attributes +
                       ">"
                       "<object name='face' component='Image'/></object>")
                      ->Get<Button>();
    button->onClick.Add(button.Get(), [this] { ++clicks; });
    return button;
  }
};
}  // namespace

TEST_F(ButtonFixture, CanOnlyBePressedWhileEnabled) {
  auto button = Make("");
  Tap(*button->object);
  EXPECT_EQ(clicks, 1);
  button->SetPressable(false);
  Tap(*button->object);
  EXPECT_EQ(clicks, 1);
  EXPECT_FLOAT_EQ(button->object->Get<Group>()->Opacity(), 0.4f);
  button->Press();
  EXPECT_EQ(clicks, 2);
  button->SetPressable(true);
  EXPECT_FLOAT_EQ(button->object->Get<Group>()->Opacity(), 1);
  button->object->Get<Group>()->interactable = false;
  Tap(*button->object);
  EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonFixture, FaceSinksAndChangesColourWhilePressed) {
  auto button = Make("pressedColor='#FF0000'");
  auto face = button->object->Find("face");
  Color before = face->Get<Image>()->GetColor();
  Vec2 centre = button->object->Position();
  float bottom = face->Corners()[0].y;
  Input::ReportPointerPressed(0, centre);
  Wait(0.04);
  EXPECT_LT(face->Corners()[0].y, bottom - 1);  // still moving
  EXPECT_GT(face->Corners()[0].y, bottom - 7);
  Wait(0.1);
  EXPECT_FLOAT_EQ(face->Corners()[0].y, bottom - 8);
  EXPECT_EQ(face->Get<Image>()->GetColor(), Color::Hex(0xFF0000));

  // A copy of a pressed button isn't pressed.
  auto copy = Duplicate(button);
  EXPECT_FLOAT_EQ(copy->object->Find("face")->Corners()[0].y, bottom);
  EXPECT_EQ(copy->object->Find("face")->Get<Image>()->GetColor(), before);

  Input::ReportPointerMoved(0, centre + Vec2(500, 0));
  Wait(0.1);
  EXPECT_FLOAT_EQ(face->Corners()[0].y, bottom);
  EXPECT_EQ(face->Get<Image>()->GetColor(), before);
  Input::ReportPointerReleased(0, centre + Vec2(500, 0));
  EXPECT_EQ(clicks, 0);
}

TEST_F(ButtonFixture, OnlyTapsAndTheToggleGroupTriggerATogglesEvent) {
  auto screen = Show(R"(<object component="ToggleGroup">
    <object name="a" component="Toggle Image" at="-200 0" on="yes"><object name="mark"/></object>
    <object name="b" component="Toggle Image"><object name="mark"/></object></object>)");
  auto a = screen->Find("a")->Get<Toggle>(), b = screen->Find("b")->Get<Toggle>();
  std::string heard;
  for (auto& toggle : {a, b})
    toggle->onChange.Add(toggle.Get(),
                         [&, name = toggle->object->name](bool on) { heard += name + (on ? "+ " : "- "); });
  Tap(*b->object);
  EXPECT_EQ(heard, "a- b+ ");
  EXPECT_FALSE(a->object->Find("mark")->ActiveSelf());
  Tap(*b->object);  // one of the two must stay selected
  EXPECT_EQ(heard, "a- b+ ");
  a->SetOn(true);
  EXPECT_EQ(heard, "a- b+ b- ");
  EXPECT_TRUE(a->IsOn() && !b->IsOn());
  screen->Get<ToggleGroup>()->allowsSwitchOff = true;
  a->Press();
  EXPECT_EQ(heard, "a- b+ b- a- ");
}

TEST_F(ButtonFixture, ButtonInACopiedScreenOnlyAffectsTheCopy) {
  auto original = Show(R"(<object component="ButtonTestCard" stars="row/*">
    <text name="title"/>  <button name="ok" click="Finish"/>
    <object name="row"><repeat count="2"><object name="star{i}"/></repeat></object></object>)")
                      ->Get<ButtonTestCard>();
  original->title->SetText("Ada");
  original->ok->onClick.Add(original.Get(), [this] { ++clicks; });
  Tweens::MoveLocalTo(*original->stars[0], {500, 0}, 1);
  Wait(0.1);

  auto copy = Duplicate(original), second = Duplicate(copy);
  float x = copy->stars[0]->LocalPosition().x;
  Destroy(original->object);
  second->ok->Press();
  Tap(*second->ok->object);
  Wait(0.5);
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(copy->title->GetText(), "Ada");
  EXPECT_TRUE(copy->stars[0]->ActiveSelf());
  EXPECT_EQ(copy->stars[0]->LocalPosition().x, x);
  EXPECT_EQ(second->title->GetText(), "Ada!!");
  EXPECT_FALSE(second->stars[1]->ActiveSelf());
}
