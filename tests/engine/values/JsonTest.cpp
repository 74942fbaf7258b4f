#include <gmock/gmock.h>

#include "CollectedLog.h"
#include "engine/values/Json.h"

TEST(Json, DocumentIsUnchangedAfterReadingAndWriting) {
  for (const char* text : {
           R"({"whole":3,"fraction":3.0,"short":0.66,"big":9007199254740993,"huge":1e+20,"tiny":1.5e-07,"zero":0.0})",
           R"({"z":1,"a":{"y":[],"b":{}},"m":[1,2.5,"x",true,false,null,[[]]]})",
           R"(["\u0000","\"\\\n\r\t\u001f/","é🐱",100000.0,123456789.125])",
           "null",
           "\"text\"",
           "-12",
       }) {
    EXPECT_EQ(Json::Parse(text).Write(), text);
    EXPECT_EQ(Json::Parse(Json::Parse(text).WriteIndented()).Write(), text);
  }
  EXPECT_EQ(Json::Parse(R"({"a":[1,{}],"b":{}})").WriteIndented(), R"({
  "a": [
    1,
    {}
  ],
  "b": {}
})");
}

TEST(Json, NumbersKeepTheirTypeAndAreWrittenWithTheFewestDigits) {
  Json numbers = Json::List({12, 12.0, 0.1 + 0.2, 0.66f, 16777216.f, int64_t(1) << 62, std::nan("")});
  EXPECT_EQ(numbers.Write(), "[12,12.0,0.30000000000000004,0.66,16777216.0,4611686018427387904,null]");
  EXPECT_NE(Json(3), Json(3.0));
}

TEST(Json, InvalidCharacterDoesntMakeTheDocumentUnreadable) {
  // Emoji are written as two escapes. \uFFFD takes the place of anything that isn't a character.
  struct Case {
    const char* what;
    std::string_view text, written;
  };
  for (auto [what, text, written] : {
           Case{"half an emoji", R"({"a":"x\ud83d","b":1})", "{\"a\":\"x\uFFFD\",\"b\":1}"},
           Case{"halves before and after a whole emoji", R"(["\udc31\ud83d\udc31\ud83d\u0041"])",
                "[\"\uFFFD🐱\uFFFDA\"]"},
           Case{"a backslash and letters, not an escape", R"(["\\ud83d"])", R"(["\\ud83d"])"},
           Case{"a zero, which is allowed in values, but not in names", R"({"a\u0000b" : "c\u0000d"})",
                "{\"a\uFFFDb\":\"c\\u0000d\"}"},
           Case{"bytes that aren't UTF-8", "[\"a\xE9z\",\"\xED\xA0\x80\"]", "[\"a\uFFFDz\",\"\uFFFD\uFFFD\uFFFD\"]"},
       }) {
    EXPECT_EQ(Json::Parse(text).Write(), written) << what;
  }
  EXPECT_EQ(Json::Object({{"caf\xE9", "\xFF"}}).Write(), "{\"caf\uFFFD\":\"\uFFFD\"}") << "a document made in code";
}

TEST(Json, ErrorsGiveThePositionButNeverTheText) {
  for (auto [text, position] : {std::pair{"{\"token\": \"secret\",\n  secret}", "line 2, column 8"},
                                {"[\"secret\"", "line 1, column"},
                                {"[1] secret", "line 1, column"},
                                {"\"secret\\", "line 1, column"},
                                {"\"secret\\u12", "line 1, column"},
                                {"", "line 1, column"},
                                {"secret", "line 1, column"}}) {
    try {
      Json::Parse(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_THAT(error.what(), testing::Not(testing::HasSubstr("secret")));
      EXPECT_THAT(error.what(), testing::HasSubstr(position));
    }
  }
}

TEST(Json, ObjectsReadFromADocumentAreReferences) {
  Json document = Json::Parse(R"({"maths":{"points":1,"name":"x"},"english":{}})");
  Json maths = document["maths"];
  maths.Set("points", 2);
  maths.Set("new", 3);
  document["english"].GetOrAddObject("streak").Set("days", 4);
  EXPECT_EQ(document.Write(), R"({"maths":{"points":2,"name":"x","new":3},"english":{"streak":{"days":4}}})");

  document.Remove("maths");
  EXPECT_EQ(maths.Get("points", 0), 2) << "the object still exists, although it's no longer in the document";
}

TEST(Json, SetStoresACopy) {
  Json document = Json::Parse(R"({"maths":{"points":2}})");
  Json maths = document["maths"];
  document.Set("tables", maths);
  maths.Set("points", 5);
  EXPECT_EQ(document.Write(), R"({"maths":{"points":5},"tables":{"points":2}})");

  Json small = Json::Parse(R"({"a":1})");
  small.Set("self", small);
  EXPECT_EQ(small.Write(), R"({"a":1,"self":{"a":1}})");
}

TEST(Json, ListsAreCopiedWhenReadAndWhenStored) {
  Json document = Json::Parse(R"({"row":[1,2]})");
  Json row = document["row"];
  const Json copyOfRow = row;
  row.Add(3);
  EXPECT_EQ(row.Write(), "[1,2,3]");
  EXPECT_EQ(copyOfRow.Write(), "[1,2]");
  EXPECT_EQ(document.Write(), R"({"row":[1,2]})");

  document.Set("row", row);
  row.Add(row);
  EXPECT_EQ(row.Write(), "[1,2,3,[1,2,3]]");
  EXPECT_EQ(document.Write(), R"({"row":[1,2,3]})");
}

TEST(Json, ObjectsInAListBelongToThatCopyOfTheList) {
  const std::string text = R"({"days":[{"stars":1,"words":["a"]},{"stars":2,"words":[]}]})";
  Json document = Json::Parse(text);
  Json days = document["days"];
  for (Json day : days.Items()) day.Set("stars", day.Get("stars", 0) * 10);
  const std::string daysWithMoreStars = R"([{"stars":10,"words":["a"]},{"stars":20,"words":[]}])";
  EXPECT_EQ(days.Write(), daysWithMoreStars);
  EXPECT_EQ(document.Write(), text);

  Json copyOfDays = days;
  copyOfDays[0].Set("stars", 7);
  EXPECT_EQ(days.Write(), daysWithMoreStars);

  Json words = days[0]["words"];  // a list, so this is a copy
  words.Add("b");
  EXPECT_EQ(words.Write(), R"(["a","b"])");
  EXPECT_EQ(days.Write(), daysWithMoreStars);

  document.Set("days", days);
  days[1].Set("stars", 0);
  EXPECT_EQ(document["days"].Write(), daysWithMoreStars);
}

TEST(Json, ReadsPlainValuesLeniently) {
  const Json numbers = Json::Parse(R"({"text":" 12 ","half":2.5,"yes":true,"big":3000000000})");
  EXPECT_EQ(numbers.Get("text", 0), 12);
  EXPECT_EQ(numbers.Get("text", 0.f), 12.f);
  EXPECT_EQ(numbers.Get("half", 0), 2) << "halves are rounded to even numbers";
  EXPECT_EQ(numbers.Get("yes", 0), 1);
  EXPECT_EQ(numbers.Get("big", int64_t(-1)), 3000000000);

  const Json others = Json::Parse(R"({"whole":12,"half":2.5,"yes":true})");
  EXPECT_EQ(others.Get("whole", false), true);
  EXPECT_EQ(others.Get("whole", ""), "12");
  EXPECT_EQ(others.Get("half", ""), "2.5");
  EXPECT_EQ(others.Get("yes", ""), "True") << "with a capital, unlike in JSON";
}

TEST(Json, ReturnsTheFallbackIfAValueCantBeConverted) {
  const Json values = Json::Parse(R"({"word":"x","tooBigForAnInt":3000000000,"huge":1e30,"none":null,"object":{}})");
  for (auto& [name, value] : values.Members()) EXPECT_EQ(value.As(-1), -1) << name;
  EXPECT_EQ(values.Get("object", "-"), "-");
}

TEST(Json, NullIsNotMissing) {
  const Json document = Json::Parse(R"({"none":null,"object":{},"whole":12})");
  EXPECT_TRUE(document.Has("none") && document["none"].IsNull() && !document["none"].IsMissing());
  EXPECT_TRUE(document["nothing"].IsMissing());
  EXPECT_TRUE(document["object"][5].IsMissing()) << "an object has no items";
  EXPECT_TRUE(document["whole"]["x"].IsMissing()) << "a number has no members";
  EXPECT_TRUE(Json()["x"].IsMissing());
}

TEST(Json, WritingToAMissingMemberIsAnError) {
  CollectedLog log;
  Json nothing;
  nothing.Set("a", 1);
  nothing.Add(1);
  EXPECT_EQ(log.errors.size(), 2u);
  nothing.Remove("a");
  EXPECT_EQ(log.errors.size(), 2u) << "removing what isn't there is no error";
  EXPECT_TRUE(nothing.IsNull());
}
