#include "social/lists/Newsfeed.h"

#include <algorithm>
#include <limits>
#include <map>

#include "badges/BadgeManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "localisation/DayLabel.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(Newsfeed)

// --- The rows

void Newsfeed::PopulateEventsFeed() {
  const bool isFirstTime = content->ChildCount() == 0;
  if (isFirstTime) {
    AddRows();
    ScrollToTop();
  }

  const bool isEmpty = content->ChildCount() == 0;
  noEventsMessage->SetActive(isEmpty);
  noEventsMessage->GetInSubtree<Text>(true)->SetText(Friends::EmptyListMessage(Terms::messageNoEvents()));
}

void Newsfeed::AddRows() {
  for (const BackendData::Event& event : object->GetInParents<MyFriendsInitialData>()->eventData) {
    if (event.tag != "INCREASEDAGE") AddRow(event);
  }
}

// From then on, watches how far the child scrolls. Scrolling to the top doesn't count as reading.
void Newsfeed::ScrollToTop() {
  scrollView->onChange.RemoveAllListeners();
  LayoutNow(*content);
  scrollView->SetVerticalPosition(1);
  startPosition = content->AnchoredPosition().y;
  scrollView->onChange.Add(this, [this](Vec2) { UpdateNewsFlashBadge(); });
}

void Newsfeed::AddRow(const BackendData::Event& event) {
  const Ref<EventRow> row = PopulateEventTile(event.tag);
  row->eventId = event.id;
  row->eventInfo->SetText(GetNewInfoWithFriendsLastNameInitial(event));
  row->eventDate->SetText(DateLabel(event.created_at));

  const bool isOwn = Friends::IsCurrentStudent(event.user_id);
  const bool hasLiked = std::ranges::any_of(event.likes, Friends::IsCurrentStudent);
  row->party->SetActive(isOwn);
  row->likesNumber->SetActive(isOwn);
  if (isOwn) {
    const Color lightGrey = BrandColor::SetSaturation(BrandColor::Grey, 0.1f);
    row->likesNumberText->SetText(std::to_string(event.likes.size()));
    row->likesBackground->SetColor(lightGrey);
    row->likesBorder->SetColor(lightGrey);
    row->liked->SetPicture(liked);
    row->likeButton->SetPressable(false);
  } else if (hasLiked) {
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
  const bool isRead = content->AnchoredPosition().y > startPosition + newsFlashThreshold;
  if (!isRead) return;
  startPosition = std::numeric_limits<float>::infinity();  // only counts once
  BadgeManager::UpdateOneProgressionPerDayBadge("newsFlash");
}

// --- Text

std::string Newsfeed::DateLabel(const std::string& createdAt) {
  return DayLabel(ParseDateTime(createdAt).value_or(earliestDateTime));
}

// Returns the words to replace, in this order, and what replaces them.
static std::vector<std::pair<std::string, std::string>> SecondPersonReplacements(const std::string& firstName,
                                                                                 const std::string& language) {
  if (language == "zh-CN") return {{firstName, "你"}};
  if (language == "pt-BR") return {{firstName, "Você"}, {" concluiu ", " completou "}};
  if (language == "es-ES") {
    return {{firstName + " ha", "Has"}, {" su edad ", " tu edad "}, {firstName + " está", "Ahora estás"}};
  }
  return {{firstName, "You"}, {" is ", " are "}, {" their ", " your "}, {" has ", " have "}};
}

std::string Newsfeed::InSecondPerson(std::string sentence, const std::string& firstName, const std::string& language) {
  // The backend may send English sentences to a child who uses another language.
  const bool isEnglish = sentence.contains(firstName + " has ") || sentence.contains(firstName + " is ");
  for (const auto& [from, to] : SecondPersonReplacements(firstName, isEnglish ? "en" : language))
    sentence = ReplaceOnce(sentence, from, to);
  return sentence;
}

std::string Newsfeed::GetNewInfoWithFriendsLastNameInitial(const BackendData::Event& event) const {
  const BackendData::LeaderboardData* row = object->GetInParents<MyFriendsInitialData>()->FindRow(event.user_id);
  if (!row || row->first_name.empty()) return event.message;
  if (Friends::IsCurrentStudent(row->id))
    return InSecondPerson(event.message, row->first_name, ILocalizationManager::CurrentLanguage());
  return ReplaceOnce(event.message, row->first_name, Friends::ShortName(*row));
}
