#include <gtest/gtest.h>

#include "engine/widgets/Toggle.h"
#include "support/AppDriver.h"

TEST(GalleryTest, EveryPageOpensAndFitsAllWindowSizes) {
  AppDriver app("gallery/Gallery");
  std::vector<Ref<Toggle>> tabs = app.Root()->Find("menu")->GetAllInSubtree<Toggle>(true);
  ASSERT_FALSE(tabs.empty());
  for (const Ref<Toggle>& tab : tabs) {
    app.Tap("menuButton");
    app.Wait(0.4);
    app.Tap(tab->object->name);
    app.Wait(0.5);
    EXPECT_TRUE(tab->IsOn()) << tab->object->name;
    app.PictureInAllShapes("gallery-" + tab->object->name);
  }
}
