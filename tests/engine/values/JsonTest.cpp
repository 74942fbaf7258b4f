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
  struct Case {
    std::string_view text, written;
  };
  for (auto [text, written] : {
           Case{R"({"a":"x\ud83d","b":1})", "{\"a\":\"x\uFFFD\",\"b\":1}"},
           Case{R"(["\udc31\ud83d\udc31\ud83d\u0041","\\ud83d"])", "[\"\uFFFD🐱\uFFFDA\",\"\\\\ud83d\"]"},
           Case{R"({"a\u0000b" : "c\u0000d"})", "{\"a\uFFFDb\":\"c\\u0000d\"}"},
           Case{"[\"a\xE9z\",\"\xED\xA0\x80\"]", "[\"a\uFFFDz\",\"\uFFFD\uFFFD\uFFFD\"]"},
       }) {
    EXPECT_EQ(Json::Parse(text).Write(), written);
  }
  EXPECT_EQ(Json::Object({{"caf\xE9", "\xFF"}}).Write(), "{\"caf\uFFFD\":\"\uFFFD\"}");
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

  document.Set("tables", maths);  // stores a copy
  maths.Set("points", 5);
  EXPECT_EQ(document["tables"].Get("points", 0), 2);
  document.Set("self", document);
  EXPECT_EQ(document["self"].Size(), 3u);
  document.Remove("maths");
  EXPECT_EQ(maths.Get("points", 0), 5);
}

TEST(Json, ListsAreCopied) {
  const std::string text = R"({"days":[{"stars":1,"words":["a"]},{"stars":2,"words":[]}],"row":[1,2]})";
  Json document = Json::Parse(text);
  Json days = document["days"];
  for (Json day : days.Items()) day.Set("stars", day.Get("stars", 0) * 10);
  Json copyOfDays = days;
  copyOfDays[0].Set("stars", 7);
  Json words = days[0]["words"];
  words.Add("b");
  EXPECT_EQ(days.Write(), R"([{"stars":10,"words":["a"]},{"stars":20,"words":[]}])");
  EXPECT_EQ(words.Write(), R"(["a","b"])");

  Json row = document["row"];
  Json copyOfRow = row;
  row.Add(3);
  row.Remove(0);
  EXPECT_EQ(row.Write(), "[2,3]");
  EXPECT_EQ(copyOfRow.Write(), "[1,2]");
  EXPECT_EQ(document.Write(), text);

  document.Set("days", days);
  days[1].Set("stars", 0);
  EXPECT_EQ(document["days"][1].Get("stars", 0), 20);
  row.Add(row);
  EXPECT_EQ(row.Write(), "[2,3,[2,3]]");
}

TEST(Json, ReadsPlainValuesLeniently) {
  Json j = Json::Parse(R"({"whole":12,"half":2.5,"text":" 12 ","word":"x","yes":true,"big":3000000000,"none":null,
                           "huge":1e30,"o":{}})");
  EXPECT_EQ(j.Get("text", 0), 12);
  EXPECT_EQ(j.Get("half", 0), 2);
  EXPECT_EQ(j.Get("yes", 0), 1);
  EXPECT_EQ(j.Get("word", -1), -1);
  EXPECT_EQ(j.Get("big", -1), -1);
  EXPECT_EQ(j.Get("big", int64_t(-1)), 3000000000);
  EXPECT_EQ(j.Get("huge", -1), -1);
  EXPECT_EQ(j.Get("none", -1), -1);
  EXPECT_EQ(j.Get("o", -1), -1);
  EXPECT_EQ(j.Get("text", 0.f), 12.f);
  EXPECT_EQ(j.Get("whole", false), true);
  EXPECT_EQ(j.Get("whole", ""), "12");
  EXPECT_EQ(j.Get("half", ""), "2.5");
  EXPECT_EQ(j.Get("yes", ""), "True");
  EXPECT_EQ(j.Get("o", "-"), "-");
  EXPECT_TRUE(j.Has("none") && j["none"].IsNull() && !j["none"].IsMissing() && j["nothing"].IsMissing());
  EXPECT_TRUE(j["o"][5].IsMissing() && j["whole"]["x"].IsMissing() && Json()["x"].IsMissing());
}

TEST(Json, WritingToAMissingMemberIsAnError) {
  CollectedLog log;
  Json nothing;
  nothing.Set("a", 1);
  nothing.Add(1);
  nothing.Remove("a");
  EXPECT_TRUE(nothing.IsNull());
  EXPECT_EQ(log.errors.size(), 2u);
}
