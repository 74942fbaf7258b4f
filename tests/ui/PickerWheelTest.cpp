#include <gtest/gtest.h>

#include "engine/input/Pointer.h"
#include "support/AppDriver.h"
#include "ui/PickerWheel.h"

namespace {
struct PickerWheelTest : testing::Test {
  static constexpr float optionHeight = 120;
  AppDriver app{"ui/PickerWheel"};
  Ref<PickerWheel> wheel = app.Root()->Get<PickerWheel>();
  std::vector<std::string> reportedChoices;

  PickerWheelTest() {
    wheel->object->SetPosition(Stage::Size() / 2);
    wheel->defaultItemText = "?";
    wheel->onSelectionCallback.Add(wheel.Get(), [this](const Ref<PickerWheel>& from) {
      reportedChoices.push_back(from->currentlySelectedItemText->GetText());
    });
  }
  void Fill(const std::vector<std::string>& options) {
    wheel->InitialisePickerWheel(options);
    app.Wait(0.5);
  }
  // Returns the captions from top to bottom, with "|" for the space at each end.
  std::string Order() const {
    std::string order;
    for (const Ref<SceneObject>& item : wheel->pickerWheelContent->Children()) {
      if (!item->ActiveSelf()) continue;
      const Ref<Text> caption = item->GetInSubtree<Text>();
      order += caption ? caption->GetText() : "|";
    }
    return order;
  }
  // Scrolls up by this many options.
  void Scroll(float options) {
    app.Drag("scroll", wheel->object->Position() + Vec2(0, options * optionHeight));
    app.Wait(0.5);
  }
  std::string Chosen() const { return wheel->currentlySelectedItemText->GetText(); }
  float DistanceToBand() const {
    return std::abs(wheel->currentlySelectedItem->Position().y - wheel->selectedArea->object->Position().y);
  }
};
}  // namespace

using Choices = std::vector<std::string>;

TEST_F(PickerWheelTest, OptionsGoBelowAndAboveTheDefaultItemInTurn) {
  Fill({"A", "B", "C", "D", "E"});
  EXPECT_EQ(Order(), "|DB?ACE|");
  EXPECT_EQ(Chosen(), "?");
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  EXPECT_EQ(reportedChoices, Choices{});
}

TEST_F(PickerWheelTest, OptionsCanBeAddedAndRemovedButNotTheDefaultItem) {
  Fill({"A", "B", "C", "D", "E"});
  ASSERT_EQ(Order(), "|DB?ACE|");
  wheel->AddOption("F");
  wheel->RemoveOption("B");
  wheel->RemoveOption("?");
  EXPECT_EQ(Order(), "|D?ACEF|");
}

TEST_F(PickerWheelTest, FirstOptionIsChosenIfThereIsNoDefaultItem) {
  wheel->useDefaultItem = false;
  Fill({"X", "Y"});
  EXPECT_EQ(Order(), "|YX|");
  EXPECT_EQ(Chosen(), "X");
}

TEST_F(PickerWheelTest, TheOptionInTheBandIsChosenAndReportedOnce) {
  Fill({"A", "B", "C"});  // from top to bottom: B, the default item "?", A, C
  Scroll(1);
  EXPECT_EQ(Chosen(), "A");
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  Scroll(0.3f);  // too little, so the wheel returns to the same option
  EXPECT_EQ(Chosen(), "A");
  Scroll(-1);  // the default item can't be chosen
  EXPECT_EQ(Chosen(), "A");
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  Scroll(9);
  EXPECT_EQ(Chosen(), "C");
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  EXPECT_EQ(reportedChoices, (Choices{"A", "C"}));
}

TEST_F(PickerWheelTest, ATapOnAnOptionTurnsTheWheelToIt) {
  Fill({"A", "B", "C"});  // from top to bottom: B, the default item "?", A, C
  const Vec2 chosenOption = wheel->object->Position();
  const Vec2 oneAbove = chosenOption + Vec2(0, optionHeight);
  const Vec2 twoBelow = chosenOption - Vec2(0, 2 * optionHeight);
  app.Tap(twoBelow);
  app.Wait(0.5);
  EXPECT_EQ(Chosen(), "C");
  app.Drag(oneAbove, oneAbove + Vec2(8, 30));  // small fingers slide
  app.Wait(0.5);
  EXPECT_EQ(Chosen(), "A");
  app.Tap(oneAbove);  // the default item can't be chosen
  app.Wait(0.5);
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  EXPECT_EQ(reportedChoices, (Choices{"C", "A"}));
}

TEST_F(PickerWheelTest, OnlyTheChoiceIsColouredAfterTheOptionsChange) {
  for (int round = 0; round < 2; ++round) {
    Fill({"A", "B"});
    const auto isColoured = [&](const Ref<Text>& label) { return label->GetColor() == wheel->selectedItemTextColor; };
    EXPECT_EQ(std::ranges::count_if(wheel->pickerWheelContent->GetAllInSubtree<Text>(), isColoured), 1);
  }
}

TEST_F(PickerWheelTest, MouseWheelCanChoose) {
  Fill({"A", "B", "C"});
  Input::ReportPointerMoved(Input::mouse, wheel->object->Position());
  Input::ReportWheelTurned({0, -1});
  app.Wait(1);
  EXPECT_EQ(Chosen(), "A");
  EXPECT_NEAR(DistanceToBand(), 0, 0.1);
  EXPECT_EQ(reportedChoices, Choices{"A"});
}

TEST_F(PickerWheelTest, OnlyTheChoiceIsColouredAfterUsingTheMouseWheel) {
  Fill({"A", "B", "C", "D"});
  Input::ReportPointerMoved(Input::mouse, wheel->object->Position());
  for (int notch = 0; notch < 2; ++notch) {
    Input::ReportWheelTurned({0, -1});
    app.Wait(1.5);
  }
  EXPECT_EQ(reportedChoices.size(), 2u);
  for (const Ref<Text>& label : wheel->pickerWheelContent->GetAllInSubtree<Text>())
    EXPECT_EQ(label->GetColor() == wheel->selectedItemTextColor, label->GetText() == Chosen()) << label->GetText();
}
