#include <gmock/gmock.h>

#include "engine/storage/Files.h"
#include "services/People.h"
#include "support/TemporaryFolder.h"

TEST(People, ErrorsNameTheLine) {
  const std::pair<std::string, std::string> cases[] = {
      {"pupil Al: al7, age 7", "expected a class, a family or a child"},
      {"child Al: MIA8, age 7", "this username is taken"},
      {"child Al: al7, password owl", "the age is missing"},
      {"child Al: al7, age 7, Class 9", "part of the line can't be understood"},
      {"child Al: al7, age 7, pasword owl", "part of the line can't be understood"},
      {"family Ray: Jo, jo@example.org, PIN 12", "a PIN must have four digits"},
      {"class Class 3: Hill School, Westford, WF1 2AB", "the code is missing"},
      {"  5 days of work, streak 6", "the streak is longer than the days of work"},
      {"  reward A trip: many", "expected a number"}};
  TemporaryFolder folder;
  const std::string file = folder.path / "people.txt";
  for (auto& [line, fault] : cases) {
    ASSERT_TRUE(Files::Write(file, "# a remark\nchild Mia: mia8, age 8\n" + line + "\n"));
    EXPECT_THAT([&] { Services::People::Read(file); },
                testing::ThrowsMessage<std::runtime_error>(file + ":3: " + fault));
  }
}
