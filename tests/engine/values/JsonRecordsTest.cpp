#include <gmock/gmock.h>

#include <map>
#include <set>
#include <unordered_map>

#include "engine/values/JsonRecords.h"

namespace {

enum class Zone { Green, Amber, Red };

struct Answer {
  bool correct = false;
  float seconds = 0;
  RECORD(correct, seconds)
};

struct Child {
  int64_t id = 0;
  std::string name = "?";
  Decimal age;
  Zone zone = Zone::Amber;
  std::optional<int> level;
  std::vector<Answer> answers;
  std::map<int, std::string> badges;
  std::unordered_map<std::string, Answer> best;
  std::set<int> days;
  Json extra;
  RECORD(id, name, age, zone, level, answers, badges, best, days, extra)
};

Child ChildFrom(const char* text) { return FromJson<Child>(Json::Parse(text)); }

}  // namespace

TEST(JsonRecords, RecordIsUnchangedAfterWritingAndReading) {
  const std::string text =
      R"({"id":7,"name":"Ann","age":7.25,"zone":2,"level":null,"answers":[{"correct":true,"seconds":0.1}],)"
      R"("badges":{"3":"x"},"best":{"a":{"correct":false,"seconds":2.0}},"days":[1,2],"extra":{"b":[1.0]}})";
  Json json = Json::Parse(text);
  Child child = FromJson<Child>(json);
  EXPECT_EQ(ToJson(child).Write(), text);

  // The record has its own copy of the document's parts.
  child.extra.Set("c", 1);
  ToJson(child)["extra"].Set("d", 1);
  EXPECT_EQ(json.Write(), text);
  EXPECT_EQ(child.extra.Size(), 2u);
}

TEST(JsonRecords, ReadsLeniently) {
  Child child = ChildFrom(R"({"id":"12","name":12,"age":"7,50","zone":null,"level":"3","unknown":{},"answers":null})");
  EXPECT_EQ(child.id, 12);
  EXPECT_EQ(child.name, "12");
  EXPECT_EQ(child.age.ToString(), "7.50");
  EXPECT_EQ(child.level, 3);
  EXPECT_EQ(FromJson<std::vector<int>>(Json::Parse(R"([1,"2",3.5,2.5])")), (std::vector{1, 2, 4, 2}))
      << "halves are rounded to even numbers";
}

TEST(JsonRecords, NullIsReadAsEmptyButMissingMembersKeepTheirDefaults) {
  const Child defaults;
  const Child missing = ChildFrom("{}");
  EXPECT_EQ(missing.name, defaults.name);
  EXPECT_EQ(missing.zone, defaults.zone);

  const Zone firstZone = Zone::Green;
  EXPECT_EQ(ChildFrom(R"({"zone":null})").zone, firstZone);
  EXPECT_EQ(FromJson<std::vector<int>>(Json::Parse("[1,null]")), (std::vector{1, 0}));
}

TEST(JsonRecords, MapCanBeStoredAsAListOfPairs) {
  auto read = [](const char* text) { return FromJson<std::map<int, std::string>>(Json::Parse(text)); };
  std::map<int, std::string> map = {{1, "a"}, {2, "b"}};
  EXPECT_EQ(read(R"({"1":"a","2":"b"})"), map);
  EXPECT_EQ(read(R"([{"Key":1,"Value":"a"},{"key":"2","value":"b"},{"Key":null,"Value":"c"}])"), map);
  EXPECT_TRUE(read("[]").empty() && read("null").empty());
  EXPECT_THROW(read(R"([{"Key":1,"Value":"a"},{"Key":1,"Value":"b"}])"), JsonError);
  EXPECT_THROW(read("[5]"), JsonError);
}

TEST(JsonRecords, ErrorsNameTheInvalidMember) {
  for (auto [text, message] : {
           std::pair{R"({"answers":[{"correct":true},{"seconds":"secret"}]})", "answers.seconds is not a number"},
           {R"({"best":{"a":3}})", "best.a is not an object"},
           {R"({"level":3000000000})", "level is not a whole number"},
           {R"({"days":{}})", "days is not a list"},
           {"[]", "the value is not an object"},
       }) {
    try {
      ChildFrom(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_STREQ(error.what(), (std::string("JSON: ") + message).c_str());
    }
  }
}
