// Tests how parents delete their account and their children.
#include "ServicePagesFixture.h"
#include "engine/scenes/Siblings.h"
#include "support/TemporaryFolder.h"

using testing::HasSubstr, testing::Not;

class ServicePagesDeletion : public ServicePagesFixture {};

TEST_F(ServicePagesDeletion, DeletingAFamilyRemovesAllItsDataButNobodyElses) {
  Save(sam, maths, R"({"maths":{"totalStarsEarned":50}})");
  Data("recordexerciseattempt", As(sam) + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"})");
  Data("recordexerciseattempt", As(kim) + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"})");
  pat.SignIn("pat@example.org", "Kites-42");

  const std::string page = "/parents/account/delete";
  EXPECT_THAT(pat.Get(page, "app=maths&account=202").body, Not(HasSubstr("Delete for good")))
      << "the app is using another parent's account";
  EXPECT_EQ(pat.Post(page, "password=Kites-43").status, 422);
  EXPECT_EQ(NameOfSam(), "Sam");

  EXPECT_EQ(pat.Post(page, "password=Kites-42").status, 303);
  service->Change([](Database& store) {
    for (const std::string table : {"Document", "Standing", "Attempt", "Reward", "Report", "StarTarget"}) {
      EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM " + table + " WHERE child_id = 101"), 0) << table;
    }
    EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM Account WHERE id IN (101, 201)"), 0);
    EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM Attempt"), 1) << "Kim's";
  });
  EXPECT_THAT(LeadsTo(pat.Get("/parents")), HasSubstr("/parents/sign-in"));
}

// Hands over the link as a phone does with a web page's link. Another family's child may be using another of our apps.
TEST_F(ServicePagesDeletion, AppIsNotifiedOfTheDeletionItRequested) {
  const TemporaryFolder home;
  for (const char* app : {"kelvramaths", "kelvraspell"}) std::filesystem::create_directory(home.path / app);
  Services::Service stored({.folder = home.path / "kelvra-services", .hashCost = 1});
  stored.Respond({.path = "/api/registerparent",
                  .body = R"({"first_name":"Jo","last_name":"","email":"jo@example.org","password":"Otters-42"})"});
  Visitor jo{stored};
  jo.SignIn("jo@example.org", "Otters-42");
  Siblings::Listen(home.path / "kelvraspell");
  auto deleteAccount = [&] {
    const std::string page = "/parents/account/delete";
    return jo.Send(Visitor::Form(page, jo.HiddenFields(page) + "&password=Otters-42&app=spell")).status;
  };

  stored.Change([](Database& store) {
    store.Execute("CREATE TRIGGER full BEFORE INSERT ON TakenForm BEGIN SELECT RAISE(ABORT, 'the disk is full'); END");
  });
  EXPECT_EQ(deleteAccount(), 503);
  EXPECT_EQ(Siblings::TakeLinkFromSecondLaunch(), std::nullopt) << "the account still exists";

  stored.Change([](Database& store) { store.Execute("DROP TRIGGER full"); });
  EXPECT_EQ(deleteAccount(), 303);
  EXPECT_EQ(Siblings::TakeLinkFromSecondLaunch(), "kelvra://accountdeletion?account_deleted=1");
  Siblings::StopListening();
}
