// Lists the pictures for the headings of scrolling lessons: one of the four characters, who cheers when it's the
// child's turn.
#include "tools/content/ContentKind.h"
#include "tools/content/lessons/Lesson.h"

static void ListSectionIcons(PackagePart& part) {
  for (std::string name : {"Maths", "English", "Tables", "Spell"}) {
    const std::string folder = "ScrollingConcepts/Icons/";
    const std::string picture = "characters/" + lessons::SmallLetters(name);
    part.AddSecondKey("picture", folder + "letsLearn" + name, picture);
    part.AddSecondKey("picture", folder + "yourTurn" + name, picture + "Happy");
    part.AddSecondKey("picture", folder + "challenge" + name, picture + "Happy");
  }
}
CONTENT_KIND(ListSectionIcons, "sectionIcons")
