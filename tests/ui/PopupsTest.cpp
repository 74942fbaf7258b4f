#include <gtest/gtest.h>

#include "support/AppDriver.h"
#include "ui/dialogs/GenericPopup.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

namespace {
using Calls = std::vector<std::string>;

template <class Popup>
struct PopupScreen : AppDriver {
  explicit PopupScreen(const std::string& layout) : AppDriver(layout), popup(Root()->template Get<Popup>()) {}
  Ref<Popup> popup;
  Calls calls;

  // Returns a callback that notes when it's called, and whether the popup is still open then.
  Callback<> NoteCall(const std::string& name) {
    return {popup.Get(), [this, name] { calls.push_back(name + (IsShown() ? " (open)" : "")); }};
  }
  void Show(typename Popup::Content content) {
    popup->ShowPopup(std::move(content));
    Wait(0.5);
  }
  bool IsShown() const { return popup->object->IsActive(); }
};
}  // namespace

TEST(GenericPopupTest, KeepsTheTextsThatNewContentDoesntReplace) {
  PopupScreen<GenericPopup> app("ui/GenericPopup");
  app.Show({.title = "One", .message = "Message"});
  app.Show({.message = "Other"});
  EXPECT_EQ(app.popup->titleText->GetText(), "One");
  EXPECT_EQ(app.popup->messageText->GetText(), "Other");
}

TEST(GenericPopupTest, DoubleTapOnTheCrossCallsTheLatestCloseActionOnce) {
  PopupScreen<GenericPopup> app("ui/GenericPopup");
  app.Show({.closeButtonOnClick = app.NoteCall("one")});
  app.Show({.closeButtonOnClick = app.NoteCall("two")});
  app.Tap("closeButton");
  app.Tap("closeButton");
  app.Wait(0.5);
  EXPECT_EQ(app.calls, Calls{"two (open)"});  // called while the popup was still shrinking
  EXPECT_FALSE(app.IsShown());
}

TEST(GenericPopupTest, StaysOpenIfShownAgainWhileClosing) {
  PopupScreen<GenericPopup> app("ui/GenericPopup");
  app.Show({.primaryButtonOnClick = {app.popup.Get(), [&] { app.popup->ShowPopup({.title = "Next"}); }}});
  app.Tap("primaryButton");
  app.Wait(1);
  EXPECT_TRUE(app.IsShown());
  EXPECT_EQ(app.popup->content->Scale(), Vec2(1, 1));
  app.Tap("primaryButton");  // the action belonged to the earlier showing, so this only closes the popup
  app.Wait(1);
  EXPECT_FALSE(app.IsShown());
}

TEST(GenericPopupTest, LeftArrowPointsLeftEachTime) {
  PopupScreen<GenericPopup> app("ui/GenericPopup");
  for (int showing = 0; showing < 2; ++showing) {
    app.Show({.primaryButtonImageLeft = GenericButton::ButtonImage::Arrow,
              .primaryButtonImageRight = GenericButton::ButtonImage::Arrow});
    EXPECT_FLOAT_EQ(app.popup->primaryButton->leftIcon->object->Rotation(), 180);
    EXPECT_FLOAT_EQ(app.popup->primaryButton->rightIcon->object->Rotation(), 0);
  }
}

TEST(OkPopupTest, ClosesBeforeItsActionUnlessItMustStayOpen) {
  struct Case {
    bool dismissOnOk, hasAction, staysOpen;
    Calls calls;
  };
  const Case cases[] = {{.dismissOnOk = true, .hasAction = true, .staysOpen = false, .calls = {"ok"}},
                        {.dismissOnOk = true, .hasAction = false, .staysOpen = false, .calls = {}},
                        {.dismissOnOk = false, .hasAction = true, .staysOpen = true, .calls = {"ok (open)"}},
                        // Without an action, the button would do nothing at all, so it closes the popup.
                        {.dismissOnOk = false, .hasAction = false, .staysOpen = false, .calls = {}}};
  for (const auto& [dismissOnOk, hasAction, staysOpen, calls] : cases) {
    PopupScreen<OkPopup> app("ui/OkPopup");
    app.Frame();
    EXPECT_FALSE(app.IsShown()) << "hidden until it's shown for the first time";
    app.Show({.title = "Title",
              .okButtonOnClick = hasAction ? app.NoteCall("ok") : Callback<>(),
              .dismissOnOk = dismissOnOk});
    app.Tap("okButton");
    EXPECT_EQ(app.IsShown(), staysOpen);
    EXPECT_EQ(app.calls, calls);
  }
}

TEST(OkPopupTest, TapOnTheBackgroundClosesItIfAllowed) {
  const Vec2 background = {30, 30};
  PopupScreen<OkPopup> app("ui/OkPopup");
  app.Show({});
  app.TapAt(background);
  EXPECT_TRUE(app.IsShown());

  app.Show({.dismissOnBackground = true});
  app.TapAt(background);
  EXPECT_FALSE(app.IsShown());
}

TEST(OkPopupTest, ButtonIsOnlyRedForErrors) {
  PopupScreen<OkPopup> app("ui/OkPopup");
  app.Show({.error = true});
  EXPECT_EQ(app.popup->okButtonBorder->GetColor(), BrandColor::ErrorRed);
  app.Show({});
  EXPECT_EQ(app.popup->okButtonBorder->GetColor(), app.popup->defaultColor);
}

TEST(YesOrNoPopupTest, ClosesThenRunsAllActionsOfTheButton) {
  PopupScreen<YesOrNoPopup> app("ui/YesOrNoPopup");
  const YesOrNoPopup::Content content{.message = "Sure?",
                                      .yesButtonOnClick = {app.NoteCall("a"), app.NoteCall("b")},
                                      .noButtonOnClick = {app.NoteCall("no")}};
  app.Show(content);
  app.Tap("yesButton");
  app.Show(content);
  app.Tap("noButton");
  EXPECT_EQ(app.calls, (Calls{"a", "b", "no"}));
  EXPECT_FALSE(app.IsShown());
}

TEST(YesOrNoPopupTest, YesIsOnTheRightUnlessToldOtherwise) {
  PopupScreen<YesOrNoPopup> app("ui/YesOrNoPopup");
  auto xOfYes = [&] { return app.popup->yesButton->object->Position().x; };
  auto xOfNo = [&] { return app.popup->noButton->object->Position().x; };
  app.Show({.message = "Sure?"});
  EXPECT_GT(xOfYes(), xOfNo());
  app.Show({.message = "Sure?", .yesOnLeft = true});
  EXPECT_LT(xOfYes(), xOfNo());
}

TEST(PopupsTest, OnlyErrorTitlesHaveABar) {
  PopupScreen<YesOrNoPopup> question("ui/YesOrNoPopup");
  question.Show({.message = "Sure?", .title = "Skip"});
  EXPECT_FALSE(question.popup->header->object->IsActive());
  question.Show({.message = "Sure?", .title = "Error", .error = true});
  EXPECT_TRUE(question.popup->header->object->IsActive());
}

// Some popups, such as a purchase confirmation, can appear right where the child tapped.
TEST(PopupsTest, DoubleTapDoesntAnswerThePopupItOpened) {
  auto check = []<class Popup>(PopupScreen<Popup>&& app, const std::string& button) {
    SCOPED_TRACE(button);
    app.Frame();
    app.Show({});  // once before the double tap, to find out where the button will be
    const Vec2 buttonCentre = app.Find(button)->LocalToCanvas().Point(app.Find(button)->LocalRect().Centre());
    app.Tap(buttonCentre);
    app.Wait(1);
    ASSERT_FALSE(app.IsShown());

    app.Tap(buttonCentre);  // the first tap opens the popup
    app.popup->ShowPopup({});
    app.Wait(0.3);
    app.Tap(buttonCentre);  // the second tap
    app.Wait(1);
    EXPECT_TRUE(app.IsShown());

    app.Tap(buttonCentre);
    app.Wait(1);
    EXPECT_FALSE(app.IsShown());
  };
  check(PopupScreen<YesOrNoPopup>("ui/YesOrNoPopup"), "yesButton");
  check(PopupScreen<OkPopup>("ui/OkPopup"), "okButton");
  check(PopupScreen<GenericPopup>("ui/GenericPopup"), "primaryButton");
}
