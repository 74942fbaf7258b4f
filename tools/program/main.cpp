// The program that children use.
#include <cstdio>
#include <exception>

#include "app/App.h"
#include "engine/values/Log.h"
#include "program/Arguments.h"

static constexpr char help[] = R"(Opens a Kelvra learning app.
  --product NAME    maths, english, tables or spell; if left out, the one this program is named after
  --size 1280x727   the size of the window
  --data FOLDER     where the children's work is kept
  --try YEAR        starts with five questions for a visitor, from school year 0 (reception) to 8
  --preview ID      a concept's lesson and questions, for a grown-up to look through
For developers:
  --dev             with developer switches and the full log
  --scene NAME      with --dev: goes straight to this scene
  --layouts FOLDER  uses these layout files instead of the packaged ones
  --style CODE      sample questions in one style, from row --sample N
  --lesson NAME     a sample lesson, or a concept's lesson by its ID
)";

// Each product is a program of its own: "kelvraenglish" opens English.
static std::string ProductOfProgram(const std::string& file) {
  constexpr std::string_view prefix = "kelvra";
  const std::string name = file.substr(file.rfind('/') + 1);
  const bool namesProduct = name.starts_with(prefix) && name != prefix;
  return namesProduct ? name.substr(prefix.size()) : "maths";
}

int main(int count, char** words) try {
  const Arguments arguments(count, words, help);
  AppOptions options = ReadAppOptions(arguments);
  options.product = arguments.Get("product", ProductOfProgram(words[0]));
  // Without --dev, the scene would open for the first child on this device, although that child hasn't signed in.
  if (!options.development && options.firstScene != "Splash") Arguments::ExitWithHelp("--scene needs --dev.", help);
  if (!options.development) Log::SetMinimumLevel(Log::Level::Warning);
  Application::RunUntilClosed(StartApp(options));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
