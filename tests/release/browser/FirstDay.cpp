// Tests a guest's first day in each product, and their return: without a network after the browser was killed, and
// after the host has published a new version.
#include "FirstDay.h"

#include <cstdlib>

#include "engine/storage/Rows.h"

namespace fs = std::filesystem;

namespace {

class ShippedFirstDay : public FirstDay, public testing::WithParamInterface<std::string> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, ShippedFirstDay, testing::Values("maths", "english", "tables", "spell"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedFirstDay, BeginsWithTheLatestQuestions) {
  GetStarted(GetParam());
  // The page writes down which questions the site has, and marks older ones as outdated. The app replaces those, and
  // then deletes the mark.
  EXPECT_THAT(app.browser.Evaluate("Module.FS.readdir('/home/kept/kelvra" + GetParam() + "')").Write(),
              testing::AllOf(testing::HasSubstr(".db.source"), testing::Not(testing::HasSubstr(".outdated"))));
}

TEST_P(ShippedFirstDay, IsNotDisturbedByThePage) {
  RunInNewPages(R"(
      window.storageRequests = 0;
      navigator.storage.persisted = async () => false;
      navigator.storage.persist = async () => !++storageRequests;)");
  GetStarted(GetParam());
  EXPECT_EQ(app.browser.Evaluate("storageRequests").As(-1), 0)
      << "some browsers cover the app with a question, so this has to wait until there is work to store";

  ReachPath(GetParam());
  EXPECT_EQ(app.browser.Evaluate("storageRequests").As(-1), 1);
  EXPECT_THAT(app.browser.Evaluate("warnings.join()").As<std::string>(),
              testing::Not(testing::HasSubstr("page is blocked")));
  const std::string addressOfMissingServices = ":9/";
  EXPECT_THAT(app.browser.Evaluate("performance.getEntriesByType('resource').map(file => file.name)").Write(),
              testing::Not(testing::HasSubstr(addressOfMissingServices)));
}

TEST_P(ShippedFirstDay, CanContinueWithoutANetwork) {
  GetStarted(GetParam());
  app.browser.Picture("page-" + GetParam());
  ReachPath(GetParam());
  app.browser.Picture("page-first-day-" + GetParam());
  const size_t finishedExercises = app.Find("tick").Size();
  EXPECT_GT(finishedExercises, 0);

  app.browser.WaitUntil("navigator.serviceWorker.ready");  // by now, the worker has stored all files
  app.host.SwitchOff();
  app.browser.KillAndRestart();
  app.Open(GetParam());
  ReachPath(GetParam());
  app.browser.Picture("page-opened-again-" + GetParam());
  EXPECT_EQ(app.Find("tick").Size(), finishedExercises);
}

TEST_F(FirstDay, SmallestMovementOnATouchpadHardlyScrollsThePath) {
  GetStarted("maths");
  ReachPath("maths");
  app.browser.Resize({.width = 1024, .height = 768});  // the path is longer than this window
  auto positionOfPath = [this] {
    app.browser.Evaluate("new Promise(done => setTimeout(done, 1000))");  // until the path has stopped moving
    return app.Find("NTWButton")[size_t(0)].Get("x", 0.0);
  };
  const double positionBefore = positionOfPath();
  app.browser.Send("Input.dispatchMouseEvent",
                   Json::Object({{"type", "mouseWheel"}, {"x", 500}, {"y", 600}, {"deltaX", -3}, {"deltaY", 0}}));
  EXPECT_NEAR(positionOfPath(), positionBefore, 20);
}

namespace {

class ShippedUpdate : public FirstDay {
 protected:
  TemporaryFolder next;

  // Makes a new version of the site that only differs in the words of this times tables question.
  void MakeNextVersion(const std::string& question, const std::string& words) {
    const fs::path build = Files::ContentFolder().parent_path();
    const fs::path site = next.path / "site";
    const fs::path content = next.path / "app";
    fs::copy(build / "site", site, fs::copy_options::recursive);
    fs::copy(build / "browser/packed", content, fs::copy_options::recursive);

    Database questions(content / "content/databases/questionsTables.db");
    const auto changedRows =
        questions.Execute("UPDATE Question SET question = ? WHERE question = ? AND concept_id = 3", words, question);
    EXPECT_EQ(changedRows, 1);
    for (const std::string& tool : {"pack " + content.string(), std::string("make-pages"), std::string("make-worker")})
      EXPECT_EQ(std::system(("tools/browser/" + tool + " " + site.string()).c_str()), 0) << tool;
  }

  // Makes the host serve a clip that says these words. Its file name is always the same, and the host doesn't say how
  // long it may be cached.
  void Say(const std::string& words) {
    const std::string sound = Files::Read(Files::ContentFolder() / "sounds/press.wav").value();
    app.host.On("GET", "/3013_question.mp3", [=](const HttpRequest&) {
      return HttpAnswer{
          .body = sound + "says: " + words,
          .headers = {{"Access-Control-Allow-Origin", "*"}, {"Last-Modified", "Wed, 01 Jan 2020 00:00:00 GMT"}}};
    });
  }

  void ExpectInTable3(const std::string& question, const std::string& spoken) {
    ReachPath("tables");
    app.Tap("learnButton/button");
    app.Tap("tablesSelection/3");
    app.WaitUntil([&] { return app.TextOf("questionLabel") != ""; }, "there is no question");
    EXPECT_EQ(app.TextOf("questionLabel"), question);
    app.browser.WaitUntil("heard");
    EXPECT_EQ(app.browser.Evaluate("heard").As<std::string>(), spoken);
  }
};

}  // namespace

TEST_F(ShippedUpdate, LoadsNewQuestionsAndKeepsTheStars) {
  app.host.On("GET", "/deployment.json", [bucket = app.host.Address()](const HttpRequest&) {
    return HttpAnswer{.body = Json::Object({{"speechBucket", bucket}}).Write()};
  });
  RunInNewPages(R"(
      const ask = fetch;
      window.heard = '';
      window.fetch = async (...request) => {
        const reply = await ask(...request);
        if (String(request[0]).endsWith('/3013_question.mp3'))
          heard = (await reply.clone().text()).split('says: ').pop();
        return reply;
      };
      navigator.serviceWorker?.addEventListener('controllerchange', () => { window.isUpdated = true; });)");
  Say("one times three");
  GetStarted("tables");
  ReachPath("tables");
  const std::string stars = Stars();
  EXPECT_NE(stars, "0");
  ExpectInTable3("1 × 3 =", "one times three");

  Say("one and one and one");
  MakeNextVersion("1 × 3 =", "1 + 1 + 1 =");
  app.browser.WaitUntil("navigator.serviceWorker.controller");  // by now, the worker has stored all files
  // Deletes the old clip from the cache. On a slow network, the app would play it instead of waiting for the new one,
  // and this machine may be busy.
  app.browser.Evaluate("caches.delete('speech')");
  app.host.ReplaceSite(next.path / "site");
  app.Open("tables");  // still opens the old version
  app.browser.WaitUntil("window.isUpdated");
  app.Open("tables");
  ReachPath("tables");
  EXPECT_EQ(Stars(), stars);
  ExpectInTable3("1 + 1 + 1 =", "one and one and one");
  app.browser.Picture("page-updated");
}
