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
      std::string word = words[i];
      if (word == "--help" || word == "-h") {
        std::fputs(help.c_str(), stdout);
        std::exit(0);
      } else if (word.starts_with("-") ? !help.contains(word + " ") || !word.starts_with("--")
                                       : rest.size() == maxPositional) {
        ExitWithHelp(word + " is not understood.", help);
      } else if (!word.starts_with("--")) {
        rest.push_back(word);
      } else if (withoutValue.contains(word.substr(2))) {
        options[word.substr(2)] = "yes";
      } else {
        if (i + 1 == count) ExitWithHelp(word + " needs a value.", help);
        options[word.substr(2)] = words[++i];
      }
    }
  }
  std::string Get(const std::string& name, const std::string& fallback = "") const {
    auto found = options.find(name);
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
    if (std::string number = arguments.Get(option); !number.empty())
      Flavours::Choose({kind, std::atoi(number.c_str())});
  }
  for (const std::string& option : Trials::Options()) {
    if (std::string name = arguments.Get(option); !name.empty())
      options.trial = {option, name, arguments.Get("product"), std::atoi(arguments.Get("sample", "1").c_str())};
  }
  std::string size = arguments.Get("size");
  if (!size.empty() && std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2)
    throw std::runtime_error("--size needs a value such as 1280x727");
  return options;
}
