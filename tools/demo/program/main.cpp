// demo FOLDER: fills the demo's data folder, unless it's up to date, and prints who you can sign in as.
#include <cstdio>

#include "demo/Demo.h"

int main(int count, char** words) try {
  if (count != 2 || words[1][0] == '-') throw std::runtime_error("demo FOLDER");
  Demo::Fill(words[1]);
  std::fputs(Demo::Invitation(Services::People::Read(Demo::peopleFile)).c_str(), stdout);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
