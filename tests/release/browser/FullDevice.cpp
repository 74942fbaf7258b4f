// A device that is full when the app starts. Somebody makes room while the page stays open.
#include "FirstDay.h"

namespace {

class ShippedFullDevice : public FirstDay {
 protected:
  void LeaveRoom(const Json& bytes) {
    Json room = Json::Object({{"origin", app.address}});
    if (!bytes.IsNull()) room.Set("quotaSize", bytes);
    app.browser.Send("Storage.overrideQuotaForOrigin", room);
  }
};

}  // namespace

TEST_F(ShippedFullDevice, OnceThereIsRoomTheWorkOfTheWholeDayIsStored) {
  GetStarted("tables");
  LeaveRoom(1000);
  // For some seconds, the browser still believes in what there was.
  app.browser.Evaluate(R"((async () => {
    while (await Kept.tryOut().then(() => true, () => false)) await new Promise(done => setTimeout(done, 500));
  })())");
  app.Open("tables");
  EXPECT_EQ(app.TextOf("okPopup/card/heading/titleText"), "Nothing can be saved");
  app.Tap("okPopup/card/okButton");
  ReachPath("tables");
  LeaveRoom({});
  app.browser.WaitUntil("!Kept.isFull");
  const std::string stars = Stars();
  EXPECT_GT(std::stoi(stars), 0);
  app.Open("tables");
  app.TapUntil("learnButton/button", onTheWay);
  ASSERT_TRUE(app.IsShown("tick"));  // else Stars would have it all done once more
  EXPECT_EQ(Stars(), stars);
}
