// Ready-made classes, families and children, for the demo and for tests. content/demo.txt shows how they are written.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "services/Service.h"

namespace Services {

// Passwords and PINs are in plain text here, as they are in the file.
struct People {
  struct Class {
    School school;
    SchoolClass row;
    std::string code;
  };
  // A saved state for tests, which have no time to play whole days: "saved 3 days ago: 120 stars, streak 4, badge 1"
  struct Save {
    int daysAgo = 0, stars = 0, streak = 0;
    std::vector<int> badges;
  };
  struct Child {
    Account account;
    std::string family, className;  // empty for none
    int age = 0;
    int daysOfWork = 0, streak = 0, starsToSpend = 0;
    std::vector<PromisedReward> rewards;
    std::vector<int> assignments;  // concept IDs
    std::vector<Save> saves;
    int line = 0;
  };

  std::string file;
  std::vector<Class> classes;
  std::vector<Account> parents;  // a family's name is its parent's last name
  std::vector<Child> children;

  // Throws "FILE:LINE: what is wrong".
  static People Read(const std::filesystem::path& file);
  // Stores all of them, or throws and stores none. Afterwards, the accounts in this object have their IDs and tokens.
  // Doesn't make documents, because that takes the app's own code.
  void AddTo(Service& service);
};

}  // namespace Services
