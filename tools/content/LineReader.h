// Reads the plain files of content/ line by line, so that every problem names its file and line:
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

// A problem that says where it stands. Any other exception gets the place of the line that is being read.
struct ContentError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct SourceLine {
  std::string file;
  int number = 0;
  std::string text;  // without blanks at its ends
  bool indented = false;

  std::string Place() const;  // "content/riddles/animals.txt:12"
  [[noreturn]] void Refuse(std::string_view problem) const;
};
using SourceLines = std::vector<SourceLine>;

// Without empty lines and comments. A comment begins with "# ", since "#cat" names a picture.
SourceLines LinesOf(const SourceFiles& files);
SourceLines LinesOfText(std::string_view text, const std::string& file);

// Gathers problems, so that an author can mend all of them in one go.
class Problems {
 public:
  void Add(std::string_view place, std::string_view problem);
  // False when the work has thrown.
  bool Try(std::string_view place, const std::function<void()>& work);
  void ThrowIfAny() const;

 private:
  std::string all;
};

// Goes on after a line that throws, and ends with one ContentError for all such lines.
void ReadLines(const SourceLines& lines, const std::function<void(const SourceLine&)>& read);

// "name = text"
struct NamedLine {
  std::string name, text;
  SourceLine line;
};
// Refuses any other line, and a name that stands twice.
std::vector<NamedLine> ReadNamedLines(const SourceLines& lines);

std::string Trimmed(std::string_view text);
// The trimmed fields of "a | b|c | | d". Only a bar that stands alone between blanks parts two of them.
std::vector<std::string> SplitFields(std::string_view text);
