#include <gtest/gtest.h>

#include "../../support/Killed.h"
#include "../../support/TemporaryFolder.h"
#include "engine/storage/Files.h"

TEST(Files, CanBeWrittenReadAndDeleted) {
  TemporaryFolder folder;
  std::string content = std::string("a\0b", 3) + std::string(200'000, 'x');
  ASSERT_TRUE(Files::Write(folder.path / "new/deep/one", content));
  ASSERT_TRUE(Files::Write(folder.path / "new/deep/one", "short"));
  ASSERT_TRUE(Files::Write(folder.path / "new/deep/all", content));
  EXPECT_EQ(Files::Read(folder.path / "new/deep/one"), "short");
  EXPECT_EQ(Files::Read(folder.path / "new/deep/all"), content);

  EXPECT_TRUE(Files::Delete(folder.path / "new/deep/all"));
  EXPECT_TRUE(Files::Delete(folder.path / "new/deep/all")) << "deleting a missing file succeeds";
  EXPECT_FALSE(Files::Exists(folder.path / "new/deep/all"));
}

TEST(Files, ErrorsIncludeTheFileName) {
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path / "file", "text"));
  for (auto& failure :
       {Files::Read(folder.path / "missing").error(), Files::Read(folder.path).error(),
        Files::Write(folder.path / "file/below", "x").error(), Files::Write(folder.path, "x").error()}) {
    EXPECT_TRUE(failure.contains(folder.path.string())) << failure;
  }
}

TEST(Files, FailedWriteLeavesEverythingAsItWas) {
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path / "file", "kept"));
  EXPECT_FALSE(Files::Write(folder.path / "file/below", "x")) << "a file can't be in another file";
  EXPECT_FALSE(Files::Write(folder.path, "x")) << "a folder can't be overwritten";
  EXPECT_EQ(Files::Read(folder.path / "file"), "kept");
  EXPECT_FALSE(Files::Exists(folder.path.string() + ".new")) << "an unfinished file is left";
}

TEST(Files, KillingAWriterLeavesACompleteFile) {
  TemporaryFolder folder;
  const auto file = folder.path / "document";
  auto manyOf = [](char letter) { return std::string(300'000, letter); };
  ASSERT_TRUE(Files::Write(file, manyOf('a')));
  for (int attempt = 0; attempt < 15; attempt++) {
    RunAndKill(1'000 + attempt * 700, [&] {
      for (int round = 0;; round++) (void)Files::Write(file, manyOf(static_cast<char>('a' + round % 26)));
    });
    const std::string content = Files::Read(file).value();
    EXPECT_EQ(content, manyOf(content.at(0))) << "the file has a part or a mixture of two contents";
  }
}

TEST(Files, NamesFromDocumentsCannotLeaveTheirFolder) {
  struct Case {
    std::string_view name;
    const char* path;  // null if the name isn't allowed
  };
  for (auto [name, path] :
       {Case{"cat.png", "/data/cat.png"}, Case{"a/./b//cat.png", "/data/a/b/cat.png"},
        Case{"a/../cat.png", "/data/cat.png"}, Case{"..cat", "/data/..cat"}, Case{"", nullptr}, Case{".", nullptr},
        Case{"a/..", nullptr}, Case{"..", nullptr}, Case{"../data2/x", nullptr}, Case{"a/../../x", nullptr},
        Case{"/etc/passwd", nullptr}, Case{"//etc", nullptr}, Case{{"cat\0.png", 8}, nullptr}}) {
    const auto resolved = Files::ResolveInFolder("/data", name);
    EXPECT_EQ(resolved ? resolved->string() : "none", path ? path : "none") << name;
  }
}
