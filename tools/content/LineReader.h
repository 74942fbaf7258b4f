// Reads the plain text files in content/ line by line, so that every error message names its file and line:
//
//   ReadLines(LinesOf(FilesBelow("content/riddles", ".txt")), [&](const SourceLine& line) {
//     if (!line.text.contains('?')) throw std::runtime_error("a riddle needs a question mark");
//   });
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "Package.h"

// An error whose message already names the file and line. ReadLines adds them to the messages of all other exceptions.
struct ContentError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct SourceLine {
  std::string file;
  int number = 0;
  std::string text;  // trimmed
  bool indented = false;

  std::string Place() const;  // "content/riddles/animals.txt:12"
  [[noreturn]] void Refuse(std::string_view problem) const;
};
using SourceLines = std::vector<SourceLine>;

// Skips empty lines and comments. A comment starts with "# ", because "#cat" is the name of a picture.
SourceLines LinesOf(const SourceFiles& files);
SourceLines LinesOfText(std::string_view text, const std::string& file);

// Collects problems, so that an author can fix them all in one go.
class Problems {
 public:
  void Add(std::string_view place, std::string_view problem);
  // Returns false if `work` throws, and adds the problem to the list.
  bool Try(std::string_view place, const std::function<void()>& work);
  void ThrowIfAny() const;

 private:
  std::string all;
};

// Reads on after a line that throws. Then throws a single ContentError with the problems of all lines.
void ReadLines(const SourceLines& lines, const std::function<void(const SourceLine&)>& read);

// A line of the form "name = text".
struct NamedLine {
  std::string name, text;
  SourceLine line;
};
// Throws if a line has another format, or if a name appears twice.
std::vector<NamedLine> ReadNamedLines(const SourceLines& lines);

std::string Trimmed(std::string_view text);
// Splits "a | b|c | | d" into "a", "b|c", "" and "d". A bar only separates two fields if there are spaces around it.
std::vector<std::string> SplitFields(std::string_view text);
