// Takes a picture of a screen of the real app, without a display:
//   shot --product maths --scene Questions --size 1280x727 --do "wait 1; tap helpButton; wait 0.5" out.png
//   shot --template ui/OkPopup out.png
//   shot --scene ExerciseIntro --exercise questionTester --do "tap QuestionIds; type 1001002; wait 3" out.png
// Steps: wait SECONDS, tap NAME, drag FROM TO, type TEXT, key NAME, show NAME, hide NAME, picture FILE.
#include <cstdio>
#include <sstream>

#include "driver/Arguments.h"
#include "driver/Hand.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "state/SceneParameters.h"

namespace {
class ShotHand : public Hand {
 public:
  explicit ShotHand(Application& app) : app(app) {}

  void Do(const std::string& steps) {
    std::stringstream all(steps);
    for (std::string step; std::getline(all, step, ';');) {
      std::stringstream words(step);
      std::string verb, first, second;
      words >> verb >> first;
      std::getline(words >> std::ws, second);
      if (verb.empty()) continue;
      if (verb == "wait") Wait(std::stod(first));
      else if (verb == "tap") Tap(first);
      else if (verb == "drag") Drag(first, second);
      else if (verb == "type") Type(second.empty() ? first : first + " " + second);
      else if (verb == "key") PressKey(KeyNamed(second.empty() ? first : first + " " + second));
      else if (verb == "show" || verb == "hide") Find(first)->SetActive(verb == "show");
      else if (verb == "picture") Save(first);
      else throw std::runtime_error("no step is called " + verb);
    }
  }
  void Save(const std::string& file) {
    if (!app.GetDrawing().SavePicture(file)) throw std::runtime_error("no picture could be written to " + file);
  }

 protected:
  void RunFrame(double seconds) override { app.RunFrame(seconds); }
  void Complain(const std::string& what) override { throw std::runtime_error(what); }

 private:
  Application& app;
};
}  // namespace

int main(int count, char** words) {
  try {
    Arguments arguments(count, words);
    AppOptions options = ReadAppOptions(arguments);
    options.window = Window::Kind::Offscreen;
    SceneParameters::exercise = arguments.Get("exercise");
    auto app = StartApp(options);
    ShotHand hand(*app);
    hand.Frame();
    if (std::string name = arguments.Get("template"); !name.empty()) {
      hand.Wait(5);  // the app has started, and its loading overlay is gone
      Stage::SetScene(nullptr, 100);
      Instantiate({name}, &Stage::Scene());
    }
    hand.Wait(0.1);
    hand.Do(arguments.Get("do"));
    if (!arguments.rest.empty()) hand.Save(arguments.rest[0]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
