// Tests a device that is full when the app starts, or fills up later. Somebody makes room while the page stays open.
#include "FirstDay.h"

namespace {

class FullDevice : public FirstDay {
 protected:
  void FillDevice() {
    app.browser.Send("Storage.overrideQuotaForOrigin", Json::Object({{"origin", app.address}, {"quotaSize", 1000}}));
    // For some seconds, the browser still uses the old limit.
    app.browser.Evaluate(R"((async () => {
      while (await Kept.tryOut().then(() => true, () => false)) await new Promise(done => setTimeout(done, 500));
    })())");
  }
  void MakeRoom() {  // without a quota, the browser uses its own again
    app.browser.Send("Storage.overrideQuotaForOrigin", Json::Object({{"origin", app.address}}));
  }
};

class ShippedFullDevice : public FullDevice, public testing::WithParamInterface<bool> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(FullSince, ShippedFullDevice, testing::Bool(),
                         [](const auto& row) { return row.param ? "TheStart" : "Later"; });

TEST_P(ShippedFullDevice, WholeDaysWorkIsStoredOnceThereIsSpace) {
  GetStarted("tables");
  FillDevice();
  const bool isFullWhenTheAppStarts = GetParam();
  if (isFullWhenTheAppStarts) {
    app.Open("tables");
    EXPECT_EQ(app.TextOf("okPopup/card/heading/titleText"), "Nothing can be saved");
    app.Tap("okPopup/card/okButton");
  }
  ReachPath("tables");
  const std::string stars = Stars();
  EXPECT_GT(std::stoi(stars), 0);
  EXPECT_EQ(app.browser.Evaluate("Kept.isFull"), Json(true));

  MakeRoom();
  app.browser.WaitUntil("!Kept.isFull && !Kept.changed.size");
  // The child has done nothing since there was room again, so the page must have saved their work by itself.
  app.browser.KillAndRestart();
  app.Open("tables");
  app.TapUntil("learnButton/button", buttonsToThePath);
  EXPECT_TRUE(app.IsShown("tick")) << "the finished exercise isn't on the path";
  EXPECT_EQ(Stars(), stars);
}

// The app tells a grown-up to make room, and then to start it again.
TEST_F(FullDevice, WorkIsThereAfterMakingRoomAndRestartingImmediately) {
  app.Open("tables");
  FillDevice();
  WriteFile("child");
  app.browser.WaitUntil("Kept.nextTry");

  MakeRoom();
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(true));
}

// A save can fail halfway if the memory is full as well.
TEST_F(FullDevice, SaveThatFailsHalfwayStoresNothingUntilItSucceeds) {
  app.Open("tables");
  const std::string storedCount = "Kept.readAll().then(all => all.filter(([path]) => /one|other/.test(path)).length)";
  EXPECT_EQ(app.browser.Evaluate(R"((() => {
    const {put} = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function(...words) {
      IDBObjectStore.prototype.put = () => { throw new RangeError('No memory'); };
      return put.apply(this, words);
    };
    for (const name of ['one', 'other']) Module.FS.writeFile('/home/kept/' + name, 'words');
    Kept.keep();
    IDBObjectStore.prototype.put = put;
    return )" + storedCount + "})()"),
            Json(0));
  app.browser.WaitUntil(storedCount + ".then(count => count === 2)");
}
