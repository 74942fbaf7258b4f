// Tests a device that is full when the app starts, or fills up later. Somebody makes room while the page stays open.
#include "FirstDay.h"

namespace {

class FullDevice : public FirstDay {
 protected:
  void LeaveRoom(const Json& bytes) {
    Json room = Json::Object({{"origin", app.address}});
    if (!bytes.IsNull()) room.Set("quotaSize", bytes);
    app.browser.Send("Storage.overrideQuotaForOrigin", room);
  }
  void Fill() {
    LeaveRoom(1000);
    // For some seconds, the browser still uses the old limit.
    app.browser.Evaluate(R"((async () => {
      while (await Kept.tryOut().then(() => true, () => false)) await new Promise(done => setTimeout(done, 500));
    })())");
  }
};

class ShippedFullDevice : public FullDevice, public testing::WithParamInterface<const char*> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(FullSince, ShippedFullDevice, testing::Values("TheStart", "Later"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedFullDevice, WholeDaysWorkIsStoredOnceThereIsSpace) {
  GetStarted("tables");
  Fill();
  if (GetParam() == std::string("TheStart")) {
    app.Open("tables");
    EXPECT_EQ(app.TextOf("okPopup/card/heading/titleText"), "Nothing can be saved");
    app.Tap("okPopup/card/okButton");
  }
  const std::string stars = Stars();
  EXPECT_GT(std::stoi(stars), 0);
  EXPECT_EQ(app.browser.Evaluate("Kept.isFull"), Json(true));
  LeaveRoom({});
  app.browser.WaitUntil("!Kept.isFull && !Kept.changed.size");
  // The child has done nothing since there was room again, so the page must have saved their work by itself.
  app.browser.KillAndRestart();
  app.Open("tables");
  app.TapUntil("learnButton/button", onTheWay);
  ASSERT_TRUE(app.IsShown("tick"));  // or Stars() would play all exercises again
  EXPECT_EQ(Stars(), stars);
}

// The app tells a grown-up to make room, and then to start it again.
TEST_F(FullDevice, WorkIsThereAfterMakingRoomAndRestartingImmediately) {
  app.Open("tables");
  Fill();
  app.browser.Evaluate("Module.FS.writeFile('/home/kept/child', 'words')");
  app.browser.WaitUntil("Kept.nextTry");
  LeaveRoom({});
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.analyzePath('/home/kept/child').exists"), Json(true));
}

// A save can fail halfway if the memory is full as well.
TEST_F(FullDevice, SaveThatFailsHalfwayStoresNothingUntilItSucceeds) {
  app.Open("tables");
  const std::string stored = "Kept.readAll().then(all => all.filter(([path]) => /one|other/.test(path)).length)";
  EXPECT_EQ(app.browser.Evaluate(R"((() => {
    const {put} = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function(...words) {
      IDBObjectStore.prototype.put = () => { throw new RangeError('No memory'); };
      return put.apply(this, words);
    };
    for (const name of ['one', 'other']) Module.FS.writeFile('/home/kept/' + name, 'words');
    Kept.keep();
    IDBObjectStore.prototype.put = put;
    return )" + stored + "})()"),
            Json(0));
  app.browser.WaitUntil(stored + ".then(count => count === 2)");
}
