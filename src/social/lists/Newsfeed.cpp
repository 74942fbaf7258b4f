#include "social/lists/Newsfeed.h"

#include <algorithm>
#include <limits>
#include <map>

#include "badges/BadgeManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(Newsfeed)

// --- The rows

void Newsfeed::PopulateEventsFeed() {
  if (content->ChildCount() == 0) {
    for (const BackendData::Event& event : object->GetInParents<MyFriendsInitialData>()->eventData)
      if (event.tag != "INCREASEDAGE") AddRow(event);
    scrollView->onChange.RemoveAllListeners();
    LayoutNow(*content);
    scrollView->Stop();
    scrollView->SetVerticalPosition(1);
    startPosition = content->AnchoredPosition().y;
    scrollView->onChange.Add(this, [this](Vec2) { UpdateNewsFlashBadge(); });
  }
  noEventsMessage->SetActive(content->ChildCount() == 0);
  noEventsMessage->GetInSubtree<Text>(true)->SetText(Friends::EmptyListMessage(Terms::messageNoEvents()));
}

void Newsfeed::AddRow(const BackendData::Event& event) {
  const Ref<EventRow> row = PopulateEventTile(event.tag);
  row->eventId = event.id;
  row->eventInfo->SetText(GetNewInfoWithFriendsLastNameInitial(event));
  row->eventDate->SetText(DateLabel(event.created_at));

  const bool isOwn = Friends::IsCurrentStudent(event.user_id);
  row->party->SetActive(isOwn);
  row->likesNumber->SetActive(isOwn);
  if (isOwn) {
    row->likesNumberText->SetText(std::to_string(event.likes.size()));
    row->likesBackground->SetColor(BrandColor::SetSaturation(BrandColor::Grey, 0.1f));
    row->likesBorder->SetColor(BrandColor::SetSaturation(BrandColor::Grey, 0.1f));
    row->liked->SetPicture(liked);
    row->likeButton->SetPressable(false);
  } else if (std::ranges::any_of(event.likes, Friends::IsCurrentStudent)) {
    row->DisableButton();
  }
}

Ref<EventRow> Newsfeed::PopulateEventTile(const std::string& tag) {
  using namespace BrandColor;
  using Icon = std::pair<std::string, Color>;
  static const std::map<std::string, Icon> icons = {{"ACHIEVEDGOAL", {"onTarget", LightBlue}},
                                                    {"REACHEDTARGETZONE", {"onTarget", LightBlue}},
                                                    {"COMPLETEDREVISEEXERCISE", {"pencil", Orange}},
                                                    {"COMPLETEDNEWWORDS", {"pencil", Orange}},
                                                    {"CREATEDPOTION", {"pencil", Orange}},
                                                    {"COMPLETEDNTW", {"newThisWeek", Yellow}},
                                                    {"COMPLETEDADDEDEXTRA", {"extras", ErrorRed}},
                                                    {"TRAVELLEDTOCOUNTRY", {"apostrophe", Purple}},
                                                    {"MASTEREDTIMESTABLES", {"tableMastered", Yellow}},
                                                    {"NDAYSTREAK", {"streak", Yellow}},
                                                    {"NEWHIGHSCORE", {"games", Green}},
                                                    {"NEWHIGHLEVEL", {"games", Green}},
                                                    {"EARNEDBADGE", {"badges", LightBlue}}};
  const auto [picture, color] = icons.contains(tag) ? icons.at(tag) : Icon("star", Yellow);
  const Ref<EventRow> row = Instantiate<EventRow>(eventRow, content.Get());
  Util::LoadSpriteToImage("news/" + picture, row->eventIconImage);
  row->eventIconBackground->SetColor(SetSaturation(color, 0.1f));
  return row;
}

void Newsfeed::DestroyRows() {
  for (const Ref<SceneObject>& row : content->Children()) Destroy(row);
}

void Newsfeed::UpdateNewsFlashBadge() {
  if (content->AnchoredPosition().y <= startPosition + newsFlashThreshold) return;
  startPosition = std::numeric_limits<float>::infinity();
  BadgeManager::UpdateOneProgressionPerDayBadge("newsFlash");
}

// --- Text

std::string Newsfeed::DateLabel(const std::string& createdAt) {
  using std::chrono::days;
  const DateTime created = ParseDateTime(createdAt).value_or(earliestDateTime), today = StartOfDay(Clock::Local());
  if (created >= today) return Terms::labelToday();
  if (created >= today - days(1)) return Terms::labelYesterday();
  const Culture& culture = ILocalizationManager::CurrentCulture();
  if (created >= today - days(6)) return culture.FormatDate(created, "dddd");
  return culture.FormatDateInLocaleOrder(created, "d MMM yyyy");
}

std::string Newsfeed::InSecondPerson(std::string sentence, const std::string& firstName, const std::string& language) {
  std::vector<std::pair<std::string, std::string>> changes = {
      {firstName, "You"}, {" is ", " are "}, {" their ", " your "}, {" has ", " have "}};
  // The backend may send English sentences to a child who uses another language.
  const bool isEnglish = sentence.contains(firstName + " has ") || sentence.contains(firstName + " is ");
  if (!isEnglish && language == "zh-CN") changes = {{firstName, "你"}};
  if (!isEnglish && language == "pt-BR") changes = {{firstName, "Você"}, {" concluiu ", " completou "}};
  if (!isEnglish && language == "es-ES") {
    changes = {{firstName + " ha", "Has"},
               {" su edad ", " tu edad "},
               {firstName + " ha alcanzado", "Alcanzaste"},
               {firstName + " ha completado", "Completó"},
               {firstName + " está", "Ahora estás"}};
  }
  for (const auto& [from, to] : changes) sentence = ReplaceOnce(sentence, from, to);
  return sentence;
}

std::string Newsfeed::GetNewInfoWithFriendsLastNameInitial(const BackendData::Event& event) const {
  const BackendData::LeaderboardData* row = object->GetInParents<MyFriendsInitialData>()->FindRow(event.user_id);
  if (!row || row->first_name.empty()) return event.message;
  if (Friends::IsCurrentStudent(row->id))
    return InSecondPerson(event.message, row->first_name, ILocalizationManager::CurrentLanguage());
  return ReplaceOnce(event.message, row->first_name, Friends::ShortName(*row));
}
