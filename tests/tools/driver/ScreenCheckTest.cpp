#include <gtest/gtest.h>

#include "driver/ScreenCheck.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/tweens/Tween.h"
#include "support/AppDriver.h"

namespace {
Ref<SceneObject> ShowObjects(AppDriver& app, const std::string& objects) {
  Stage::SetScene(nullptr, 100);
  Layouts::ClearCache();
  Layouts::SetSource([=](const std::string&) { return "<object name='screen' stretch='0'>" + objects + "</object>"; });
  Ref<SceneObject> screen = Instantiate({"screen"}, &Stage::Scene());
  app.Frame();
  return screen;
}

// Returns the kind and the object of each finding: "Small a, Cut b".
std::string KindsAndNames() {
  std::string list;
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) {
    const std::string line = finding.Line();
    const std::string kind = line.substr(0, line.find(' '));
    const std::string name = finding.path.substr(finding.path.rfind('/') + 1);
    if (!list.empty()) list += ", ";
    list += kind + " " + name;
  }
  return list;
}
}  // namespace

TEST(ScreenCheck, ReportsFaultsButNotIntendedLayouts) {
  const struct {
    const char *what, *objects, *findings;
  } cases[] = {
      {"a button of the minimum height", "<button name='a' size='200 72'><text size='200 60' text='Go'/></button>", ""},
      {"a button partly outside the window", "<button name='a' anchor='right' at='30 0'/>", "Outside a"},
      {"a text partly outside the window", "<text name='a' anchor='left' at='-30 0' size='300 60' text='Hello'/>",
       "Outside a"},
      {"a button waiting outside the window", "<button name='parked' anchor='right' at='300 0'/>", ""},
      {"a button that can be scrolled into view",
       "<scroll stretch='0'><object name='content' anchor='top wide' size='0 3000'>"
       "<button anchor='top' at='0 -1060'/></object></scroll>",
       ""},
      {"a button that is too low", "<button name='a' size='200 71'/>", "Small a"},
      {"a button that is scaled down", "<object scale='0.5'><button name='a' size='200 120'/></object>", "Small a"},
      {"a small button with a larger touch area",
       "<button size='40 40'><shape size='90 90' color='#00000000'/></button>", ""},
      {"only shapes that can be tapped must be large",
       "<shape name='a' size='200 40' click='a.Hide'/><shape size='200 40' at='0 200'/>", "Small a"},
      {"a text that is too long", "<text name='a' size='100 60' text='Much too long'/>", "Cut a"},
      {"a text with a line too many",
       "<text name='a' size='200 60' wrap='yes' cutOff='yes' text='Much too long for one line'/>", "Cut a"},
      {"a text that shrinks", "<text size='200 60' shrinkTo='10' text='Much too long'/>", ""},
      {"a text that can't shrink enough",
       "<text name='a' size='200 78' wrap='yes' shrinkTo='38' text='Much too long'/>", "Cut a"},
      {"a text cut off by a mask",
       "<object size='100 100' mask='yes'><text name='a' size='400 60' align='centre' text='Much too long'/></object>",
       "Cut a"},
      {"buttons that overlap", "<button name='a'/><button name='b' at='80 0'/>", "Overlap b"},
      {"buttons in the same place", "<button name='a'/><button name='b'/>", "Overlap b"},
      {"buttons side by side", "<button name='a'/><button name='b' at='100 0'/>", ""},
      {"a button on a text", "<text size='600 60' text='A line of text'/><button name='b' at='-200 0'/>", "Overlap b"},
      {"a button on the empty end of a text's box", "<text size='600 60' text='Short'/><button name='b' at='200 0'/>",
       ""},
      {"a dialog over a button and a text",
       "<button/><text size='600 60' align='centre' text='Behind a dialog'/>"
       "<button stretch='0' color='#00000080'/><button at='80 0'/>",
       ""},
      {"a missing text", "<text name='a' size='900 60' text='[MISSING: title]'/>", "Missing a"},
      {"a missing picture", "<image name='a' picture='noSuchPicture'/><image/>", "Missing a"},
      {"small buttons that aren't shown",
       "<button size='200 40' active='no'/><object component='Group' opacity='0'><button size='200 40'/></object>", ""},
      {"a screen that allows small buttons",
       "<object stretch='0' unchecked='Small'><button name='a' size='200 40' anchor='right' at='30 0'/></object>",
       "Outside a"},
  };
  AppDriver app;
  for (const auto& [what, objects, findings] : cases) {
    ShowObjects(app, objects);
    EXPECT_EQ(KindsAndNames(), findings) << what;
  }
}

TEST(ScreenCheck, WaitsForAnimationsThatEndButNotForEndlessOnes) {
  AppDriver app;
  Ref<SceneObject> screen = ShowObjects(app, "<button name='a' size='200 40'/>");
  Tweens::ScaleTo(*screen, 1.1f, 1);
  EXPECT_EQ(KindsAndNames(), "");
  Tweens::StopTweensOf(*screen);
  Tweens::ScaleTo(*screen, 1.1f, 1).Loop(-1, true);
  EXPECT_EQ(KindsAndNames(), "Small a");
}
