#include <gtest/gtest.h>

#include "core/BuildSettings.h"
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

TEST(AvatarMessageTest, MessageIsVisibleEvenIfTheLastOneIsStillFading) {
  const Color errorPink = Color::Hex(0xFEB3C0), lilacOfEnglish = Color::Hex(0xD6C5EB);
  ScopedProductSettings english("english");
  AppDriver app;
  InstantiateLasting({"login/AvatarMessageManager"});
  AvatarMessageManager& bubble = *AvatarMessageManager::Instance;
  bubble.Show(AvatarMessageManager::Type::GrownUps);
  app.Wait(0.3);
  bubble.Hide(/*animate=*/true);
  app.Wait(0.1);
  bubble.Show(AvatarMessageManager::Type::Offline);
  app.Wait(0.5);
  EXPECT_TRUE(bubble.content->IsActive());
  EXPECT_EQ(bubble.content->Scale(), Vec2(1, 1));
  EXPECT_EQ(bubble.messageText->GetText(), "You are offline");
  EXPECT_EQ(bubble.speechBubble->GetColor(), errorPink);

  app.Tap("messageAreaButton");  // shows the explanation
  app.Wait(0.5);
  EXPECT_TRUE(bubble.popup->object->IsActive());
  bubble.Show(AvatarMessageManager::Type::WelcomeBack);
  EXPECT_EQ(bubble.speechBubble->GetColor(), lilacOfEnglish);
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

// Days without points are skipped, and how the day is named depends on how long ago it was.
TEST(OfflineLoginTest, NamesTheLastDayOfWork) {
  ScopedProductSettings maths;
  AppDriver app("ui/ChoiceModal");
  Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));  // a Tuesday
  constexpr int64_t day = 86400, noTime = -2;
  const int64_t today = ToUnixSeconds(MakeDateTime(2026, 3, 10));
  auto workOn = [](int64_t dayStart, int64_t exerciseTime) {
    const Json exercise = Json::Object({{"unixTimestamp", exerciseTime}});
    return Json::Object({{"unixTimestamp", dayStart}, {"points", 4}, {"exercises", Json::List({exercise})}});
  };
  const Json todayWithoutPoints = Json::Object({{"unixTimestamp", today}, {"points", 0}});
  const std::pair<Json, std::string> cases[] = {
      {workOn(today, today + 50000), "today"},
      {workOn(today - day, today - 1), "yesterday"},
      {workOn(today - 2 * day, today - 1), "yesterday"},  // done on Monday, to make up for Sunday
      {workOn(today - day - 1, noTime), "Sunday"},
      {workOn(today - 6 * day, noTime), "Wednesday"},
      {workOn(today - 6 * day - 1, noTime), "3 Mar 2026"}};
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

TEST(DateOfBirthPickerTest, OffersTheMonthsFromThreeToEighteenYearsAgo) {
  Clock::SetUtc(MakeDateTime(2026, 3, 10));
  AppDriver app("learningzone/CalibrationDateOfBirth");
  app.Root()->Get<CalibrationDateOfBirth>()->Show();
  app.Wait(0.5);
  auto picker = app.Get<DateOfBirthPicker>("dateOfBirthPicker");
  auto yearOf = [&](size_t item) { return picker->yearItems[item]->object->GetInSubtree<Text>()->GetText(); };

  app.Tap("openPicker");
  EXPECT_EQ(yearOf(0) + " " + yearOf(11), "2012 2023");
  EXPECT_FALSE(picker->nextYearsButton->object->IsActive());
  app.Tap("prevYearsButton");
  EXPECT_EQ(yearOf(0) + " " + yearOf(11), "2000 2011");
  EXPECT_FALSE(picker->yearItems[7]->IsPressable());  // 2007, which is 19 years ago
  app.Tap("year10");                                  // 2010
  picker->ClosePopup();                               // without a month, no date is chosen
  EXPECT_EQ(picker->GetSelectedDate(), std::nullopt);

  app.Tap("openPicker");
  app.Tap("year3");                                      // 2015
  app.TapAt(picker->monthItems[3]->object->Position());  // ignored as the second half of a double tap
  app.Tap("month4");                                     // May
  EXPECT_EQ(picker->GetSelectedDate(), MakeDateTime(2015, 5, 15));
  EXPECT_EQ(picker->targetFieldInputField->GetText(), "May 2015");

  picker->Initialise(MakeDateTime(2015, 5, 2));
  app.Wait(0.5);
  app.Tap("openPicker");
  app.Wait(0.5);
  app.Tap("dateOfBirthPicker/card/closeButton");  // closed without choosing anything
  EXPECT_EQ(picker->GetSelectedDate(), MakeDateTime(2015, 5, 2));
  Clock::Reset();
}

TEST(CountrySelectionTest, ShowsTheCountryWithItsFlag) {
  ScopedProductSettings maths;
  AppDriver app("login/CountrySelection");
  auto country = app.Root()->Get<CountrySelection>();
  country->InitialiseSelectionButton();
  EXPECT_EQ(country->countryField->GetText(), "England");
  country->UpdateCountryFieldTextAndImage("nz");
  EXPECT_EQ(country->countryField->GetText(), "New Zealand");
  country->UpdateCountryFieldTextAndImage("nowhere");
  EXPECT_EQ(country->countryField->GetText(), "New Zealand");
}
