#include "concepts/scrolling/layouts/CLSection.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/assets/Catalogue.h"
#include "localisation/terms/concepts.h"

COMPONENT(CLSection)
LAYOUT_KIND("section/letsLearn", "concepts/SectionHeading")
LAYOUT_KIND("section/yourTurn", "concepts/SectionHeading")
LAYOUT_KIND("section/challenge", "concepts/SectionHeading")
LAYOUT_KIND("section/break", "concepts/SectionBreak")

void CLSection::SetUpFrames() {
  object->name = record.section;
  if (IsBreak()) return SetHeight(record.height);
  const bool isUS = Page().isUSConcept;  // their headings are always in English
  if (record.section == "letsLearn") label->SetText(isUS ? "Let's Learn" : Terms::titleLetsLearn());
  else if (record.section == "yourTurn") label->SetText(isUS ? "Your Turn" : Terms::titleYourTurn());
  else label->SetText(isUS ? "Challenge" : Terms::labelChallenge());
}

void CLSection::ShowCharacter(const std::string& character) {
  std::string key = "ScrollingConcepts/Icons/" + record.section + character;
  if (Assets::Has(Assets::Kind::Picture, key)) sectionIcon->SetPicture(Assets::LoadPicture(key));
}
