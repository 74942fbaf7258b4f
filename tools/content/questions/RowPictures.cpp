#include "RowPictures.h"

#include <regex>

#include "tools/content/checks/RowText.h"

std::set<std::string> PicturesOf(const CurriculumQuestion& row) {
  static const std::regex picture("#([A-Za-z0-9_]+)");
  // The first word of a "sliding" question names its scale, not a picture.
  std::string question = row.type == "sliding" ? ShownText(row) : row.question;
  std::set<std::string> names;
  for (const std::string& text : {question, row.a, row.b, row.c, row.d, row.hint}) {
    if (!text.contains('#')) continue;
    for (std::sregex_iterator found(text.begin(), text.end(), picture), end; found != end; ++found)
      names.insert((*found)[1]);
  }
  return names;
}
