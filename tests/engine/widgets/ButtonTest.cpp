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
  void AddMarkAndHideStars() {
    title->SetText(title->GetText() + "!");
    for (auto& star : stars) star->SetActive(false);
  }
  FIELDS(title, ok, stars)
  ACTIONS(AddMarkAndHideStars)
};
COMPONENT(ButtonTestCard)

struct ButtonFixture : WidgetFixture {
  int clicks = 0;
  Ref<Button> Make(const std::string& attributes) {
    const std::string face = "<object name='face' component='Image'/>";
    const auto object = Show("<object component='Button Image' " + attributes + ">" + face + "</object>");
    const auto button = object->Get<Button>();
    button->onClick.Add(button.Get(), [this] { ++clicks; });
    return button;
  }
  Ref<ButtonTestCard> MakeCard() {
    return Show(R"(<object component="ButtonTestCard" stars="row/*">
        <text name="title" text="Ada"/>  <button name="ok" click="AddMarkAndHideStars"/>
        <object name="row"><repeat count="2"><object name="star{i}"/></repeat></object></object>)")
        ->Get<ButtonTestCard>();
  }
};
}  // namespace

TEST_F(ButtonFixture, CanOnlyBePressedWhileEnabled) {
  const auto button = Make("");
  Tap(*button->object);
  EXPECT_EQ(clicks, 1);

  button->SetPressable(false);
  Tap(*button->object);
  EXPECT_EQ(clicks, 1);
  EXPECT_FLOAT_EQ(button->object->Get<Group>()->Opacity(), 0.4f);
  button->Press();
  EXPECT_EQ(clicks, 2) << "code can still press it";

  button->SetPressable(true);
  EXPECT_FLOAT_EQ(button->object->Get<Group>()->Opacity(), 1);
  button->object->Get<Group>()->interactable = false;
  Tap(*button->object);
  EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonFixture, FaceSinksAndChangesColourWhilePressed) {
  const auto button = Make("pressedColor='#FF0000'");
  const auto face = button->object->Find("face");
  const Color usualColor = face->Get<Image>()->GetColor();
  const Vec2 centre = button->object->Position();
  const float bottom = face->Corners()[0].y;
  constexpr float depth = 8;  // how far the face sinks

  Input::ReportPointerPressed(0, centre);
  Wait(0.04);
  EXPECT_LT(face->Corners()[0].y, bottom - 1);  // still moving
  EXPECT_GT(face->Corners()[0].y, bottom - depth + 1);
  Wait(0.1);
  EXPECT_FLOAT_EQ(face->Corners()[0].y, bottom - depth);
  EXPECT_EQ(face->Get<Image>()->GetColor(), Color::Hex(0xFF0000));

  // The finger slides off the button before it lifts.
  Input::ReportPointerMoved(0, centre + Vec2(500, 0));
  Wait(0.1);
  EXPECT_FLOAT_EQ(face->Corners()[0].y, bottom);
  EXPECT_EQ(face->Get<Image>()->GetColor(), usualColor);
  Input::ReportPointerReleased(0, centre + Vec2(500, 0));
  EXPECT_EQ(clicks, 0);
}

TEST_F(ButtonFixture, CopyOfAPressedButtonIsNotPressed) {
  const auto button = Make("pressedColor='#FF0000'");
  const auto face = button->object->Find("face");
  const Color usualColor = face->Get<Image>()->GetColor();
  const float usualBottom = face->Corners()[0].y;
  Input::ReportPointerPressed(0, button->object->Position());
  Wait(0.2);
  EXPECT_LT(face->Corners()[0].y, usualBottom);

  const auto copiedFace = Duplicate(button)->object->Find("face");
  EXPECT_FLOAT_EQ(copiedFace->Corners()[0].y, usualBottom);
  EXPECT_EQ(copiedFace->Get<Image>()->GetColor(), usualColor);
}

TEST_F(ButtonFixture, OnlyTapsAndTheToggleGroupTriggerATogglesEvent) {
  auto screen = Show(R"(<object component="ToggleGroup">
    <object name="a" component="Toggle Image" at="-200 0" on="yes"><object name="mark"/></object>
    <object name="b" component="Toggle Image"><object name="mark"/></object></object>)");
  auto a = screen->Find("a")->Get<Toggle>();
  auto b = screen->Find("b")->Get<Toggle>();
  std::string heard;
  for (auto& toggle : {a, b}) {
    const std::string name = toggle->object->name;
    toggle->onChange.Add(toggle.Get(), [&heard, name](bool on) { heard += name + (on ? "+ " : "- "); });
  }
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
  const auto original = MakeCard();
  original->ok->onClick.Add(original.Get(), [this] { ++clicks; });
  const auto firstCopy = Duplicate(original);
  const auto secondCopy = Duplicate(firstCopy);
  Destroy(original->object);

  secondCopy->ok->Press();
  EXPECT_EQ(secondCopy->title->GetText(), "Ada!");
  EXPECT_FALSE(secondCopy->stars[1]->ActiveSelf());
  Tap(*secondCopy->ok->object);
  EXPECT_EQ(secondCopy->title->GetText(), "Ada!!");

  EXPECT_EQ(firstCopy->title->GetText(), "Ada");
  EXPECT_TRUE(firstCopy->stars[0]->ActiveSelf());
  EXPECT_EQ(clicks, 0) << "listeners in code aren't copied";
}

TEST_F(ButtonFixture, TweensDontGoOnInACopiedScreen) {
  const auto original = MakeCard();
  Tweens::MoveLocalTo(*original->stars[0], {500, 0}, 1);
  Wait(0.1);
  const auto copy = Duplicate(original);
  const float starX = copy->stars[0]->LocalPosition().x;
  Wait(0.5);
  EXPECT_EQ(copy->stars[0]->LocalPosition().x, starX);
}
