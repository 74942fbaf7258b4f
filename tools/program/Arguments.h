// Parses the command line: "--size 1280x727 --dev out.png". A program accepts the options that its help text mentions.
#pragma once

#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/App.h"
#include "app/Flavours.h"

struct Arguments {
  std::map<std::string, std::string> options;
  std::vector<std::string> rest;

  // Ends the program after --help, and with exit code 2 if an argument is wrong.
  Arguments(int count, char** words, const std::string& help, size_t maxPositional = 0) {
    static const std::set<std::string> withoutValue = {"demo", "dev"};
    for (int i = 1; i < count; ++i) {
      const std::string word = words[i];
      if (word == "--help" || word == "-h") {
        std::fputs(help.c_str(), stdout);
        std::exit(0);
      }

      const bool isOption = word.starts_with("-");
      const bool isKnownOption = word.starts_with("--") && help.contains(word + " ");
      const bool isUnderstood = isOption ? isKnownOption : rest.size() < maxPositional;
      if (!isUnderstood) ExitWithHelp(word + " is not understood.", help);
      if (!isOption) {
        rest.push_back(word);
        continue;
      }

      const std::string name = word.substr(2);
      if (withoutValue.contains(name)) {
        options[name] = "yes";
        continue;
      }
      if (i + 1 == count) ExitWithHelp(word + " needs a value.", help);
      ++i;
      options[name] = words[i];
    }
  }

  std::string Get(const std::string& name, const std::string& fallback = "") const {
    const auto found = options.find(name);
    return found == options.end() ? fallback : found->second;
  }

  [[noreturn]] static void ExitWithHelp(const std::string& why, const std::string& help) {
    std::fprintf(stderr, "%s\n\n%s", why.c_str(), help.c_str());
    std::exit(2);
  }
};

inline AppOptions ReadAppOptions(const Arguments& arguments) {
  AppOptions options;
  options.product = arguments.Get("product", options.product);
  options.development = !arguments.Get("dev").empty();
  options.dataFolder = arguments.Get("data");
  options.layoutFolder = arguments.Get("layouts");
  options.firstScene = arguments.Get("scene", options.firstScene);
  for (const auto& [option, kind] :
       {std::pair("try", FlavourRequest::SampleQuestions), {"preview", FlavourRequest::PreviewExtras}}) {
    const std::string number = arguments.Get(option);
    if (!number.empty()) Flavours::Choose({kind, std::atoi(number.c_str())});
  }
  for (const std::string& option : Trials::Options()) {
    const std::string name = arguments.Get(option);
    const int sample = std::atoi(arguments.Get("sample", "1").c_str());
    if (!name.empty()) options.trial = {option, name, arguments.Get("product"), sample};
  }

  const std::string size = arguments.Get("size");
  if (size.empty()) return options;
  const int valuesRead = std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height);
  if (valuesRead != 2) throw std::runtime_error("--size needs a value such as 1280x727");
  return options;
}
