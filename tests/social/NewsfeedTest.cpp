#include "FriendsFixture.h"
#include "social/lists/EventRow.h"

using testing::ElementsAre;
using testing::HasSubstr;

class NewsfeedTest : public FriendsFixture {
 protected:
  const std::string kimsNews =  // which two friends have liked
      "{'user_id': 104, 'created_at': '2026-03-10', 'message': 'Kim has done their work', 'likes': [1, 2]}";

  // Opens the page with this news: "{'message': 'Kim has done their work'}, ..."
  void OpenFriendsWithNews(const std::string& events) {
    AnswerNext("getevents", "[" + events + "]");
    OpenFriends();
  }
};

TEST_F(NewsfeedTest, ChildsOwnNewsIsInTheSecondPerson) {
  Begin();
  OpenFriendsWithNews(kimsNews);
  EXPECT_THAT(RowsOf(feed->content), ElementsAre("You have done your work|Today|2"));
}

TEST(FriendNews, CanBePutInTheSecondPersonInOtherLanguages) {
  EXPECT_EQ(Newsfeed::InSecondPerson("Ana concluiu o exercício", "Ana", "pt-BR"), "Você completou o exercício");
  EXPECT_EQ(Newsfeed::InSecondPerson("Ana ha alcanzado el nivel", "Ana", "es-ES"), "Has alcanzado el nivel");

  // The backend may send English sentences to a child who uses another language.
  for (auto language : {"pt-BR", "es-ES"})
    EXPECT_EQ(Newsfeed::InSecondPerson("Ana has revised their words", "Ana", language), "You have revised your words");
}

TEST_F(NewsfeedTest, NewsNamesItsDay) {
  Begin();
  for (auto [time, label] : {std::pair("2026-03-09 23:59:00", "Yesterday"),
                             {"2026-03-04 00:00:00", "Wednesday"},
                             {"2026-03-03 23:59:59", "3 Mar 2026"}})
    EXPECT_EQ(Newsfeed::DateLabel(time), label);
}

TEST_F(NewsfeedTest, LikeCountsOnceAndOnlyIfTheBackendAcceptsIt) {
  Begin();
  OpenFriends();
  app->PictureInAllShapes("news");
  const Ref<EventRow> row = feed->content->Child(0)->Get<EventRow>();
  EXPECT_THAT(row->eventInfo->GetText(), testing::StartsWith("Ann B "));

  backend->server.AnswerNext("POST", "/api/likeevent", {.body = "<html>"});
  for (const int likesAfterTap : {0, 1, 1}) {
    app->Tap(row->likeButton);
    app->Wait(0.5);
    EXPECT_EQ(State::GetJsonProperty("eventsLiked", productSection, 0), likesAfterTap);
  }
  EXPECT_EQ(backend->ReceivedBodies("likeevent").size(), 2u);

  TapInDrawer("learnMenuButton");
  EXPECT_EQ(feed->content->ChildCount(), 0u);
  OpenFriends();
  EXPECT_FALSE(feed->content->Child(0)->Get<EventRow>()->likeButton->IsPressable());
}

TEST_F(NewsfeedTest, ChildCanCelebrateTheirOwnNews) {
  Begin();
  OpenFriendsWithNews(kimsNews);
  app->Tap(feed->content->Child(0)->Get<EventRow>()->party);
  app->Wait(1);
  EXPECT_THAT(TextsOn(app->Find("PartyPopup")), HasSubstr("Nice work!"));
}

TEST_F(NewsfeedTest, NewsCountsAsReadOnceTheChildHasScrolledFarEnough) {
  Begin();
  std::string longNews = kimsNews;
  for (int i = 1; i < 12; ++i) longNews += ", " + kimsNews;
  OpenFriendsWithNews(longNews);

  const float scrollRange = feed->content->Height() - feed->scrollView->object->Height();
  const float farEnough = Newsfeed::newsFlashThreshold;
  for (auto [distance, daysWithNewsRead] : {std::pair(farEnough - 1, 0), {farEnough + 20, 1}}) {
    feed->scrollView->SetVerticalPosition(1 - distance / scrollRange);
    app->Wait(0.1);
    EXPECT_EQ(DaysOf("newsFlash"), daysWithNewsRead);
  }
}

TEST_F(NewsfeedTest, NewsAboutLearningAgesIsLeftOut) {
  Begin();
  OpenFriendsWithNews("{'tag': 'INCREASEDAGE'}, " + kimsNews);
  EXPECT_EQ(feed->content->ChildCount(), 1u);
}
