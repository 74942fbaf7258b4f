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
  const std::pair<const char*, const char*> cases[] = {
      {"<button name='a' size='200 72'><text size='200 60' text='Go'/></button>", ""},
      {"<button name='a' anchor='right' at='30 0'/>", "Outside a"},
      {"<text name='a' anchor='left' at='-30 0' size='300 60' text='Hello'/>", "Outside a"},
      {"<button name='parked' anchor='right' at='300 0'/>", ""},
      {"<scroll stretch='0'><object name='content' anchor='top wide' size='0 3000'>"
       "<button anchor='top' at='0 -1060'/></object></scroll>",
       ""},
      {"<button name='a' size='200 71'/>", "Small a"},
      {"<object scale='0.5'><button name='a' size='200 120'/></object>", "Small a"},
      {"<button size='40 40'><shape size='90 90' color='#00000000'/></button>", ""},
      {"<shape name='a' size='200 40' click='a.Hide'/><shape size='200 40' at='0 200'/>", "Small a"},
      {"<text name='a' size='100 60' text='Much too long'/>", "Cut a"},
      {"<text name='a' size='200 60' wrap='yes' cutOff='yes' text='Much too long for one line'/>", "Cut a"},
      {"<text size='200 60' shrinkTo='10' text='Much too long'/>", ""},
      {"<text name='a' size='200 78' wrap='yes' shrinkTo='38' text='Much too long'/>", "Cut a"},
      {"<object size='100 100' mask='yes'><text name='a' size='400 60' align='centre' text='Much too long'/></object>",
       "Cut a"},
      {"<button name='a'/><button name='b' at='80 0'/>", "Overlap b"},
      {"<button name='a'/><button name='b'/>", "Overlap b"},
      {"<button name='a'/><button name='b' at='100 0'/>", ""},
      {"<text size='600 60' text='A line of text'/><button name='b' at='-200 0'/>", "Overlap b"},
      {"<text size='600 60' text='Short'/><button name='b' at='200 0'/>", ""},
      {"<button/><text size='600 60' align='centre' text='Behind a dialog'/>"
       "<button stretch='0' color='#00000080'/><button at='80 0'/>",
       ""},
      {"<text name='a' size='900 60' text='[MISSING: title]'/>", "Missing a"},
      {"<image name='a' picture='noSuchPicture'/><image/>", "Missing a"},
      {"<button size='200 40' active='no'/><object component='Group' opacity='0'><button size='200 40'/></object>", ""},
      {"<object stretch='0' unchecked='Small'><button name='a' size='200 40' anchor='right' at='30 0'/></object>",
       "Outside a"},
  };
  AppDriver app;
  for (const auto& [objects, expected] : cases) {
    ShowObjects(app, objects);
    EXPECT_EQ(KindsAndNames(), expected) << objects;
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
