// Done must stay disabled until there's something to mark, or a child who can't read yet makes a mistake by touching
// it.
#include <gtest/gtest.h>

#include "app/SampleRows.h"
#include "questionstyles/StyleDriver.h"
#include "ui/buttons/CTAButton.h"

TEST(DoneButton, IsDisabledUntilTheChildHasChangedSomething) {
  // In these styles, the child places, marks or turns something, and then presses Done.
  for (const char* code : {"nlsectioning", "tenframebuild", "anat", "add", "prefix", "anapw", "cursor", "highlight",
                           "insert", "joiningsentence", "insertreplace", "sliding"}) {
    for (const std::string& product : SampleRows::products) {
      const std::vector<Question> samples = SampleRows::Load(product, code);
      if (samples.empty()) continue;
      SCOPED_TRACE(code);
      StyleDriver child(samples.front(), product);
      const Ref<CTAButton> done = child.style->object->Find("doneButton")->Get<CTAButton>();
      EXPECT_FALSE(done->Interactable());
      child.AnswerWrong();  // changes something, and presses Done
      EXPECT_TRUE(done->Interactable());
    }
  }
}
