#include "social/lists/Leaderboards.h"

#include <algorithm>
#include <array>
#include <map>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"

COMPONENT(LeaderboardRow)
COMPONENT(Leaderboards)

namespace Friends {
namespace {

using Standing = BackendData::LeaderboardData;

struct Table {
  int32_t Standing::* value;
  bool isStreak, isAllTime;
  Color color;
  float saturation;
  std::string (*message)();

  Color TabColor() const { return BrandColor::SetSaturation(color, saturation); }
  int ValueOf(const Standing& row) const { return isStreak ? std::max(row.*value, 0) : row.*value; }
};

const std::array<Table, 4> tables = {{
    {&Standing::seven_days_stars, false, false, BrandColor::Yellow, 1, Terms::myFriendsStars7DaysMessage},
    {&Standing::all_time_stars, false, true, BrandColor::Red, 0.6f, Terms::myFriendsStarsAllTimeMessage},
    {&Standing::current_streak, true, false, BrandColor::DarkBlue, 0.6f, Terms::myFriendsStreakCurrentMessage},
    {&Standing::longest_streak, true, true, BrandColor::Purple, 0.6f, Terms::myFriendsStreakLongestMessage},
}};

}  // namespace
}  // namespace Friends

void Leaderboards::TabButtonOnClick(int tabIndex) {
  const size_t chosen = size_t(tabIndex);
  for (size_t i = 0; i < tabButtons.size(); ++i) {
    const bool isChosen = i == chosen;
    tabButtons[i]->SetPressable(!isChosen);
    tabLabels.at(i)->SetFont(isChosen ? boldFont : semiBoldFont);
    selectors.at(i)->SetActive(isChosen);
  }
  UpdateInfoSection(chosen);
  UpdateColors(chosen);
  DestroyRows();
  CreateLeaderboardRows(chosen);
}

void Leaderboards::UpdateInfoSection(size_t tabIndex) {
  const Friends::Table& table = Friends::tables.at(tabIndex);
  dataTypeIcon->SetPicture(table.isStreak ? streak : star);
  periodTypeIcon->SetPicture(table.isAllTime ? allTime : period);
  dataTypeIcon->SetColor(table.TabColor());
  periodTypeIcon->SetColor(table.TabColor());

  const std::string& product = Constants::productStrings.at(BuildSettings::Instance->productId);
  const std::string question = Format(table.message(), {{"%p", product}});
  const bool isEmpty = FilterLeaderboardData().empty();
  messageText->SetText(isEmpty ? Friends::EmptyListMessage(question) : question);
}

void Leaderboards::UpdateColors(size_t tabIndex) {
  const Friends::Table& table = Friends::tables.at(tabIndex);
  pagesBorder->SetColor(table.TabColor());
  leaderboardBorder->SetColor(table.TabColor());
  selectors.at(tabIndex)->Get<Graphic>()->SetColor(table.TabColor());
  pagesBackground->SetColor(BrandColor::SetSaturation(table.color, 0.1f));
}

// --- The rows

const Leaderboards::Rows& Leaderboards::FilterLeaderboardData() const {
  return object->GetInParents<MyFriendsInitialData>()->RowsFor(
      &MyFriendsInitialData::AreaSettings::leaderboards_unlocked);
}

void Leaderboards::DestroyRows() {
  for (const Ref<SceneObject>& row : leaderboardContent->Children()) Destroy(row);
}

void Leaderboards::CreateLeaderboardRows(size_t tabIndex) {
  const Friends::Table& table = Friends::tables.at(tabIndex);
  std::map<int, std::vector<const Friends::Standing*>, std::greater<>> childrenByValue;  // the highest value first
  for (const Friends::Standing& child : FilterLeaderboardData()) {
    childrenByValue[table.ValueOf(child)].push_back(&child);
  }

  size_t rank = 0;
  for (auto& [value, children] : childrenByValue) {
    Shuffle(children);  // they share a rank
    for (const Friends::Standing* child : children) {
      const Ref<LeaderboardRow> row = AddRow(*child);
      row->data->SetText(std::to_string(value));
      row->dataImage->SetPicture(table.isStreak ? streak : star);
      row->dataImage->SetColor(table.TabColor());
      ShowRank(*row, rank);
    }
    ++rank;
  }
  LayoutNow(*leaderboardContent);
  scrollView->SetVerticalPosition(1);
}

Ref<LeaderboardRow> Leaderboards::AddRow(const BackendData::LeaderboardData& child) const {
  const Ref<LeaderboardRow> row = Instantiate<LeaderboardRow>(leaderboardRowTemplate, leaderboardContent.Get());
  const bool isOwn = Friends::IsCurrentStudent(child.id);
  row->studentName->SetText(Friends::ShortName(child));
  row->studentName->SetBold(isOwn);
  row->ownRowHighlight->SetActive(isOwn);
  return row;
}

void Leaderboards::ShowRank(LeaderboardRow& row, size_t index) const {
  const std::array medals = {goldMedal, silverMedal, bronzeMedal};
  const bool hasMedal = index < medals.size();
  row.numberImage->object->SetActive(hasMedal);
  row.numberText->object->SetActive(!hasMedal);
  if (hasMedal) row.numberImage->SetPicture(medals[index]);
  else row.numberText->SetText(std::to_string(index + 1));
}

void Leaderboards::LateUpdate() {
  const bool hasMoreBelow = scrollView->CanScroll() && scrollView->Position().y >= 0.05f;
  scrollViewGradient->SetActive(hasMoreBelow);
}
