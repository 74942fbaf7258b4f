// The children's program.
#include <cstdio>
#include <exception>

#include "app/App.h"
#include "driver/Arguments.h"
#include "engine/values/Log.h"

static constexpr char help[] = R"(Opens a Kelvra learning app.
  --product NAME    maths, english, tables or spell; otherwise the one that the program is named after
  --size 1280x727   of the window
  --data FOLDER     where the children's work is kept
  --try YEAR        first, five questions for a visitor, from school year 0 (reception) to 8
  --preview ID      the lesson of this concept and its questions, for a grown-up to look at
For developers:
  --dev             with the developers' switches, and the whole log
  --scene NAME      with --dev: straight to this scene
  --layouts FOLDER  layout files from here in place of the packaged ones
  --style CODE      the sample rows of a question style, from row --sample N
  --lesson NAME     a sample lesson, or a concept's lesson by its id
)";

// Every product is a program of its own: "kelvraenglish" opens english.
static std::string ProductOfProgram(const std::string& file) {
  const std::string name = file.substr(file.rfind('/') + 1);
  return name.starts_with("kelvra") && name != "kelvra" ? name.substr(6) : "maths";
}

int main(int count, char** words) try {
  const Arguments arguments(count, words, help);
  AppOptions options = ReadAppOptions(arguments);
  options.product = arguments.Get("product", ProductOfProgram(words[0]));
  // It would be opened as the first child of this device, who has not signed in.
  if (!options.development && options.firstScene != "Splash") Arguments::Refuse("--scene needs --dev.", help);
  if (!options.development) Log::PrintFrom(Log::Level::Warning);
  Application::RunToTheEnd(StartApp(options));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
