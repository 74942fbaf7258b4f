#include <gtest/gtest.h>

#include "engine/objects/Layouts.h"
#include "support/AppDriver.h"
#include "ui/dialogs/ChoiceModal.h"

namespace {
struct ChoiceModalTest : testing::Test {
  AppDriver app{"ui/ChoiceModal"};
  Ref<ChoiceModal> modal = app.Root()->Get<ChoiceModal>();
  std::vector<std::string> calls;

  // Returns a callback that adds this name to `calls`.
  Callback<> NoteCall(const std::string& name) {
    return {modal.Get(), [this, name] { calls.push_back(name); }};
  }
  void Show(ChoiceModal::Content content) {
    modal->ShowPopup(std::move(content));
    app.Wait(0.5);
  }
  bool IsShown() const { return modal->object->IsActive(); }
};
using Calls = std::vector<std::string>;

constexpr float openBackgroundOpacity = 0.6f;
}  // namespace

TEST_F(ChoiceModalTest, ShowsOnlyWhatItWasGiven) {
  EXPECT_FALSE(IsShown());
  Show({.title = "Well done", .message = "You did it."});
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(modal->messageText->GetText(), "You did it.");
  for (const Ref<SceneObject>& part : {Ref<SceneObject>(modal->iconSection), modal->titleIcon->object,
                                       modal->secondaryButton->object, modal->secondaryMessageText->object})
    EXPECT_FALSE(part->ActiveSelf()) << part->name;
}

TEST_F(ChoiceModalTest, HasABlueOkButtonByDefault) {
  Show({});
  EXPECT_EQ(modal->primaryButton->label->GetText(), "OK");
  EXPECT_EQ(modal->primaryButton->fill->GetColor(), Color::Hex(0x0072E4));
}

TEST_F(ChoiceModalTest, FadesInItsBackgroundAndGrowsToItsFullSize) {
  Show({});
  EXPECT_FLOAT_EQ(modal->background->Opacity(), openBackgroundOpacity);
  EXPECT_EQ(modal->modal->Scale(), Vec2(1, 1));
}

TEST_F(ChoiceModalTest, WarnsInRedUnlessToldOtherwise) {
  Show({.titleIcon = ChoiceModal::TitleIcon::Warning});
  EXPECT_EQ(modal->titleIcon->GetColor(), Color::Hex(0xFD3358));
  Show({.titleIcon = ChoiceModal::TitleIcon::Warning, .titleIconColour = ChoiceModal::IconColour::Yellow});
  EXPECT_EQ(Color32(modal->titleIcon->GetColor()), Color32(Color::Hex(0xFDB912)));
  Show({});
  EXPECT_FALSE(modal->titleIcon->object->ActiveSelf());
}

TEST_F(ChoiceModalTest, DoubleTapOnTheCrossClosesItOnce) {
  Show({.closeButtonOnClick = NoteCall("closed")});
  app.Tap("closeButton");
  EXPECT_EQ(calls, Calls{"closed"});
  EXPECT_TRUE(IsShown()) << "it's still shrinking";

  app.Tap("closeButton");
  app.Tap("primaryButton");
  app.Wait(0.4);
  EXPECT_EQ(calls, Calls{"closed"});
  EXPECT_FALSE(IsShown());
}

TEST_F(ChoiceModalTest, StaysOpenIfItsCloseActionShowsItAgain) {
  auto showSecond = [this] { modal->ShowPopup({.title = "Second", .closeButtonOnClick = NoteCall("second closed")}); };
  Show({.title = "First", .closeButtonOnClick = {modal.Get(), showSecond}});
  app.Tap("closeButton");
  app.Wait(1);
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(modal->title->GetText(), "Second");
  EXPECT_EQ(modal->modal->Scale(), Vec2(1, 1));

  app.Tap("closeButton");
  app.Wait(1);
  EXPECT_EQ(calls, Calls{"second closed"});
  EXPECT_FALSE(IsShown());
}

TEST_F(ChoiceModalTest, ButtonsCloseItUnlessItMustStayOpen) {
  ChoiceModal::Content content{.secondaryLabel = "No",
                               .primaryButtonOnClick = NoteCall("yes"),
                               .secondaryButtonOnClick = NoteCall("no"),
                               .keepOpenOnPress = true};
  Show(content);
  app.Tap("primaryButton");
  app.Tap("secondaryButton");
  EXPECT_TRUE(IsShown());

  content.keepOpenOnPress = false;
  Show(content);
  app.Tap("secondaryButton");
  EXPECT_FALSE(IsShown()) << "unlike the cross, buttons close it without shrinking it first";
  EXPECT_EQ(calls, (Calls{"yes", "no", "no"}));
}

TEST_F(ChoiceModalTest, TapOnTheBackgroundClosesItWithoutAnyAction) {
  ChoiceModal::Content content{.primaryButtonOnClick = NoteCall("yes"),
                               .closeButtonOnClick = NoteCall("closed"),
                               .ignoreBackgroundOnClick = true};
  const Vec2 besideDialog = {40, 40};
  Show(content);
  app.TapAt(besideDialog);
  app.Wait(0.5);
  EXPECT_TRUE(IsShown());
  EXPECT_FLOAT_EQ(modal->background->Opacity(), openBackgroundOpacity);

  content.ignoreBackgroundOnClick = false;
  Show(content);
  app.TapAt(besideDialog);
  app.Wait(0.5);
  EXPECT_FALSE(IsShown());
  EXPECT_EQ(calls, Calls{});
}

TEST_F(ChoiceModalTest, StaysClosedIfItsScreenWasHiddenWhileItClosed) {
  auto screen = SceneObject::Create("screen", modal->object->Parent());
  modal->object->SetParent(screen.Get());
  Show({});
  modal->ClosePopup();
  app.Wait(0.1);
  screen->SetActive(false);
  screen->SetActive(true);
  app.Wait(0.5);
  EXPECT_FALSE(IsShown());
}

TEST_F(ChoiceModalTest, LongMessageFitsOnTheScreen) {
  std::string message;
  for (int i = 0; i < 40; ++i) message += "Your stars are safe with us. ";
  Show({.message = message});
  EXPECT_GT(modal->modal->Height(), Stage::Size().y) << "it only fits because it's scaled down";
  const float top = modal->modal->Corners()[1].y;
  const float bottom = modal->modal->Corners()[0].y;
  EXPECT_LE(top, Stage::Size().y);
  EXPECT_GE(bottom, 0);

  Show({.message = "Short"});
  EXPECT_EQ(modal->modal->Scale(), Vec2(1, 1));
}

TEST_F(ChoiceModalTest, CallsBackWhenItHasOpened) {
  modal->ShowPopup({.animationEndCallback = NoteCall("open")});
  app.Wait(0.2);
  EXPECT_EQ(calls, Calls{});
  app.Wait(0.2);
  EXPECT_EQ(calls, Calls{"open"});
}

TEST_F(ChoiceModalTest, DoubleTapThatOpensItDoesntCloseIt) {
  modal->ShowPopup({.title = "Skip?"});  // after the first tap
  app.Wait(0.1);
  const Vec2 besideDialog = {20, 20};
  app.TapAt(besideDialog);  // the second tap
  app.Wait(0.5);
  EXPECT_TRUE(IsShown());
}

TEST_F(ChoiceModalTest, DoubleTapThatClosesItDoesntPressTheButtonBelow) {
  int pressesBelow = 0;
  auto below = Instantiate({"ui/CTAButton"}, &Stage::Scene());
  below->SetAsFirstSibling();
  below->Get<CTAButton>()->button->onClick.Add(below.Get(), [&] { ++pressesBelow; });
  Show({.title = "Skip?"});
  const Vec2 closingButton = modal->primaryButton->object->Position();
  below->SetPosition(closingButton);

  app.TapAt(closingButton);
  app.Wait(0.15);
  app.TapAt(closingButton);
  EXPECT_FALSE(IsShown());
  EXPECT_EQ(pressesBelow, 0);

  app.Wait(0.4);
  app.TapAt(closingButton);
  EXPECT_EQ(pressesBelow, 1);
}
