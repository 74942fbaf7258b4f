#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>

#include "app/App.h"
#include "core/Deployment.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/DataFolder.h"
#include "flow/AppDelegate.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

TEST(StorageTrouble, IsReportedOnTheFirstScreen) {
  TemporaryFolder folder;
  std::filesystem::create_directory(folder.path / "studentRecords.db");  // a folder can't be opened as a database
  WholeApp app({.dataFolder = folder.path});
  app.Wait(6);
  EXPECT_TRUE(AppDelegate::Instance->okPopup->object->IsActive());
  EXPECT_EQ(AppDelegate::Instance->okPopup->titleText->GetText(), "Nothing can be saved");
  app.PictureInAllShapes("storage-trouble");
  app.ExpectError("No work can be saved");
}

// If root has copied the home folder, the key file can't be read. Then existing data mustn't be overwritten with
// another key.
TEST(StorageTrouble, MissingKeyPairIsReportedAndNothingIsStored) {
  TemporaryFolder folder;
  const Deployment before = Deployment::Get();
  Deployment::Get().encryptionKey.clear();
  {
    WholeApp app({.dataFolder = folder.path});
    app.Wait(6);
    EXPECT_EQ(AppDelegate::Instance->okPopup->titleText->GetText(), "Nothing can be saved");
    // Everything that needs a file in the data folder reports that there is none, even the questions.
    for (auto error :
         {"data folder", "new content", "Questions may be missing", "No work can be saved", "settings can't be saved"})
      app.ExpectError(error);
  }
  EXPECT_TRUE(std::filesystem::is_empty(folder.path));
  Deployment::Get() = before;
}

TEST(StorageTrouble, SecondInstancePassesItsLinkOnAndExits) {
  TemporaryFolder folder;
  // Locks the folder and listens, as the first instance would.
  const int firstInstance = open(folder.path.c_str(), O_RDONLY | O_CLOEXEC);
  ASSERT_EQ(flock(firstInstance, LOCK_EX), 0);
  Siblings::Listen(folder.path);

  setenv("LAUNCH_LINK", "app://switchapp", 1);
  EXPECT_THAT([&] { StartApp({.dataFolder = folder.path}); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("already open")));
  EXPECT_EQ(Siblings::TakeLinkFromSecondLaunch(), "app://switchapp");
  EXPECT_FALSE(Siblings::TakeLinkFromSecondLaunch());

  Siblings::StopListening();
  close(firstInstance);
  EXPECT_TRUE(DataFolder::Lock()) << "once the first instance has ended, another one can start";
  DataFolder::Use("");  // unlocks the folder
}
