#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/Clock.h"
#include "learningzone/placement/CalibrationDateOfBirth.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/parts/DateOfBirthPicker.h"
#include "login/signin/OfflineLogin.h"
#include "login/signin/StudentTiles.h"
#include "login/signup/CountrySelection.h"
#include "state/document/CurrentStateManager.h"
#include "support/AppDriver.h"
#include "support/ScopedProductSettings.h"
#include "ui/ColouredOverlay.h"

// Tests the speech bubble next to the login's forms.
class AvatarMessageTest : public testing::Test {
 protected:
  AvatarMessageTest() { InstantiateLasting({"login/AvatarMessageManager"}); }
  AvatarMessageManager& Bubble() { return *AvatarMessageManager::Instance; }

  ScopedProductSettings english{"english"};
  AppDriver app;
};

TEST_F(AvatarMessageTest, MessageIsVisibleEvenIfTheLastOneIsStillFading) {
  Bubble().Show(AvatarMessageManager::Type::GrownUps);
  app.Wait(0.3);
  Bubble().Hide(/*animate=*/true);
  app.Wait(0.1);
  Bubble().Show(AvatarMessageManager::Type::Offline);
  app.Wait(0.5);
  EXPECT_TRUE(Bubble().content->IsActive());
  EXPECT_EQ(Bubble().content->Scale(), Vec2(1, 1));
  EXPECT_EQ(Bubble().messageText->GetText(), "You are offline");
}

TEST_F(AvatarMessageTest, TappingTheOfflineMessageExplainsIt) {
  Bubble().Show(AvatarMessageManager::Type::Offline);
  app.Wait(0.5);
  app.Tap("messageAreaButton");
  app.Wait(0.5);
  EXPECT_TRUE(Bubble().popup->object->IsActive());
}

TEST_F(AvatarMessageTest, OnlyTheOfflineMessageHasTheErrorColour) {
  const Color errorPink = Color::Hex(0xFEB3C0), lilacOfEnglish = Color::Hex(0xD6C5EB);
  Bubble().Show(AvatarMessageManager::Type::Offline);
  EXPECT_EQ(Bubble().speechBubble->GetColor(), errorPink);
  Bubble().Show(AvatarMessageManager::Type::WelcomeBack);
  EXPECT_EQ(Bubble().speechBubble->GetColor(), lilacOfEnglish);
}

TEST(ColouredOverlayTest, UsesTheChildsColourAndNeverHidesTheScreen) {
  ScopedProductSettings maths;
  AppDriver app;
  InstantiateLasting({"ui/ColouredOverlay"});
  const Color transparent(0, 0, 0, 0), tint(1, 0.8f, 0.6f, 0.3f);
  const std::pair<std::string, Color> cases[] = {
      {R"({"colorCode":["1","0.8","0.6"],"colorAlpha":"0.3"})", tint},
      {R"({"colorCode":["1","0,8","0,6"],"colorAlpha":"0,3"})", tint},       // with decimal commas
      {R"({"colorCode":["1","0.8","0.6"],"colorAlpha":"1"})", transparent},  // an opaque colour would hide the app
      {"null", transparent}};
  for (const auto& [overlay, color] : cases) {
    CurrentStateManager::currentState = Json::Parse(R"({"maths":{"overlay":)" + overlay + "}}");
    ColouredOverlay::Instance->UpdateColor();
    EXPECT_EQ(ColouredOverlay::Instance->image->GetColor(), color) << overlay;
  }
  CurrentStateManager::NullCurrentState();
}

// Days without points are skipped. The last exercise may have been done later than its day, to make up for a missed
// one, so its time counts if it's known.
TEST(OfflineLoginTest, NamesTheLastDayOfWork) {
  ScopedProductSettings maths;
  AppDriver app("ui/ChoiceModal");
  Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));  // a Tuesday
  constexpr int64_t day = 86400, noTime = -2;    // stored if the child has repeated the exercise since
  const int64_t today = ToUnixSeconds(MakeDateTime(2026, 3, 10));
  const int64_t monday = today - day, sunday = monday - day, lastWednesday = today - 6 * day;
  auto workOn = [](int64_t dayStart, int64_t exerciseTime) {
    const Json exercise = Json::Object({{"unixTimestamp", exerciseTime}});
    return Json::Object({{"unixTimestamp", dayStart}, {"points", 4}, {"exercises", Json::List({exercise})}});
  };
  const Json todayWithoutPoints = Json::Object({{"unixTimestamp", today}, {"points", 0}});
  const std::pair<Json, std::string> cases[] = {
      {workOn(today, today + 50000), "today"},
      {workOn(monday, today - 1), "yesterday"},
      {workOn(sunday, today - 1), "yesterday"},  // done on Monday, to make up for Sunday
      {workOn(monday - 1, noTime), "Sunday"},    // in its last second
      {workOn(lastWednesday, noTime), "Wednesday"},
      {workOn(lastWednesday - 1, noTime), "3 Mar 2026"}};  // "Tuesday" could also mean today
  ChoiceModal& modal = *app.Root()->Get<ChoiceModal>();
  for (const auto& [work, dayName] : cases) {
    const Json maths = Json::Object({{"workDuringWeek", Json::List({work, todayWithoutPoints})}});
    const Json document = Json::Object({{"maths", maths}});
    Student sam = {.username = "sam7", .first_name = "Sam", .json = document.Write()};
    ConfirmOfflineLogin(modal, sam, {});
    const std::string line = "Last work on this device: " + dayName + ".";
    EXPECT_TRUE(modal.messageText->GetText().ends_with(line)) << modal.messageText->GetText();
  }
  Clock::Reset();
}

class DateOfBirthPickerTest : public testing::Test {
 protected:
  DateOfBirthPickerTest() {
    Clock::SetUtc(MakeDateTime(2026, 3, 10));
    app.Root()->Get<CalibrationDateOfBirth>()->Show();
    app.Wait(0.5);
    picker = app.Get<DateOfBirthPicker>("dateOfBirthPicker");
  }
  ~DateOfBirthPickerTest() { Clock::Reset(); }

  std::string ShownYears() {
    auto yearOn = [](const Ref<Button>& item) { return item->object->GetInSubtree<Text>()->GetText(); };
    return yearOn(picker->yearItems.front()) + " to " + yearOn(picker->yearItems.back());
  }

  AppDriver app{"learningzone/CalibrationDateOfBirth"};
  Ref<DateOfBirthPicker> picker;
};

TEST_F(DateOfBirthPickerTest, OffersTheYearsFromThreeToEighteenYearsAgo) {
  app.Tap("openPicker");
  EXPECT_EQ(ShownYears(), "2012 to 2023");
  EXPECT_FALSE(picker->nextYearsButton->object->IsActive());
  app.Tap("prevYearsButton");
  EXPECT_EQ(ShownYears(), "2000 to 2011");
  EXPECT_FALSE(picker->yearItems[7]->IsPressable()) << "2007 is 19 years ago";
  EXPECT_TRUE(picker->yearItems[8]->IsPressable());
}

TEST_F(DateOfBirthPickerTest, YearWithoutAMonthChoosesNoDate) {
  app.Tap("openPicker");
  app.Tap("prevYearsButton");
  app.Tap("year10");
  picker->ClosePopup();
  EXPECT_EQ(picker->GetSelectedDate(), std::nullopt);
}

TEST_F(DateOfBirthPickerTest, DoubleTapOnAYearDoesntChooseAMonth) {
  app.Tap("openPicker");
  app.Tap("year3");                                      // 2015
  app.TapAt(picker->monthItems[3]->object->Position());  // the second half of the double tap
  app.Tap("month4");                                     // May
  EXPECT_EQ(picker->GetSelectedDate(), MakeDateTime(2015, 5, 15));
  EXPECT_EQ(picker->targetFieldInputField->GetText(), "May 2015");
}

TEST_F(DateOfBirthPickerTest, ClosingItWithoutAChoiceKeepsTheExactDate) {
  picker->Initialise(MakeDateTime(2015, 5, 2));
  app.Tap("openPicker");
  app.Wait(0.5);
  app.Tap("dateOfBirthPicker/card/closeButton");
  EXPECT_EQ(picker->GetSelectedDate(), MakeDateTime(2015, 5, 2));
}

TEST(CountrySelectionTest, ShowsTheCountryWithItsFlag) {
  ScopedProductSettings maths;
  AppDriver app("login/CountrySelection");
  auto country = app.Root()->Get<CountrySelection>();
  ASSERT_NE(Util::LoadImage("flag_eng"), Util::LoadImage("flag_nz"));
  auto shows = [&](const std::string& name, const char* flag) {
    return country->countryField->GetText() == name &&
           country->countryFieldImage->GetPicture() == Util::LoadImage(flag);
  };
  country->InitialiseSelectionButton();
  EXPECT_TRUE(shows("England", "flag_eng"));
  country->UpdateCountryFieldTextAndImage("nz");
  EXPECT_TRUE(shows("New Zealand", "flag_nz"));
  country->UpdateCountryFieldTextAndImage("nowhere");
  EXPECT_TRUE(shows("New Zealand", "flag_nz")) << "an unknown country must change nothing";
}
