// Tablets may close the database of an app that stays open, and may bring pages back as they were left.
#include "FirstDay.h"
#include "support/browser/WebKit.h"

// Once a page is being hidden, it may not get another chance to run.
TEST_F(ShippedPage, WhatIsSavedAfterTheDatabaseWasClosedIsKept) {
  app.Open("tables");
  app.browser.Evaluate(R"(document.addEventListener('visibilitychange', () => {
    Kept.database.close();
    Module.FS.writeFile(`/home/kept/saved while ${document.visibilityState}`, 'words');
  }, true))");
  app.browser.Send("Target.createTarget", Json::Object({{"url", "about:blank"}}));
  app.browser.WaitUntil("document.hidden && !Kept.connecting");
  app.browser.Send("Page.bringToFront");
  app.browser.WaitUntil("!document.hidden && !Kept.connecting");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.readdir('/home/kept').filter(name => name.startsWith('saved')).sort()"),
            Json::List({"saved while hidden", "saved while visible"}));
}

TEST_F(ShippedPage, ADatabaseThatIsClosedDuringTheStartIsOpenedAgain) {
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate(R"((() => {
    const {readAll} = Kept;
    Kept.readAll = () => {
      Kept.readAll = readAll;
      Kept.database.close();
      return readAll();
    };
    return Kept.read(Module.storageName).then(({files, isFull}) => ({hasFiles: files.length > 0, isFull}));
  })())"),
            Json::Object({{"hasFiles", true}, {"isFull", false}}))
      << "`isFull` means that nothing can be saved, for whatever reason";
}

// Older versions of the app can't interpret a record of a deleted file, so there mustn't be any.
TEST_F(ShippedPage, NothingIsStoredForADeletedFile) {
  app.Open("tables");
  app.browser.Evaluate(R"((() => {
    const {FS} = Module, write = (name, words) => (FS.writeFile('/home/kept/' + name, words), Kept.keep());
    const remove = name => (FS.unlink('/home/kept/' + name), Kept.keep());
    write('gone', 'words');
    write('written again', 'words');
    remove('gone');
    remove('written again');
    write('written again', 'new words');  // before the deletion has been stored
  })())");
  app.browser.WaitUntil(R"((async () => {
    const stored = new Map(await Kept.readAll());
    return !stored.has('/gone') && stored.get('/written again')?.length === 'new words'.length;
  })())");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.readdir('/home/kept').filter(name => /gone|again/.test(name))"),
            Json::List({"written again"}));
}

TEST_F(ShippedPage, AFolderThatCanNotReplaceAnotherKeepsItsFiles) {
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate(R"((() => {
    const {FS} = Module;
    for (const name of ['one', 'other']) {
      FS.mkdir('/home/kept/' + name);
      FS.writeFile(`/home/kept/${name}/file`, 'words');
    }
    Kept.keep();
    try {
      FS.rename('/home/kept/one', '/home/kept/other');
    } catch {
      return 'refused';
    }
  })())"),
            Json("refused"));
  app.Open("tables");
  EXPECT_EQ(HasFile("one/file"), Json(true));
}

// Somebody goes back to the page, but soon looks at another tab. Another page may have stored newer work by then, so
// the page only stores what changes while it's being left.
TEST_F(ShippedPage, APageThatComesBackUnseenStoresNothing) {
  app.Open("tables");
  app.browser.Evaluate(R"((() => {
    const write = words => Module.FS.writeFile('/home/kept/child', words);
    const reportHidden = () => document.dispatchEvent(new Event('visibilitychange'));
    Object.defineProperty(document, 'hidden', {value: true});
    dispatchEvent(new Event('pagehide'));
    write('as it was left');
    reportHidden();
    write('as it came back');
    reportHidden();  // the second time, the page must have been back
  })())");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.readFile('/home/kept/child', {encoding: 'utf8'})"), "as it was left");
}

// Browsers do this when a grown-up clears their data.
TEST_F(ShippedPage, WhatWasDeletedInTheBrowserDoesNotComeBack) {
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  app.browser.Send("Storage.clearDataForOrigin", Json::Object({{"origin", app.address}, {"storageTypes", "all"}}));
  app.browser.WaitUntil("Kept.isFull");  // the page has found no database, and can't save any more
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(false));
}

// On a full disk, the page's own connection may keep failing after that, while a new frame can open databases.
TEST_F(ShippedPage, WhatWasDeletedDoesNotComeBackThroughAFrame) {
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  app.browser.Evaluate(R"((() => {
    const {openDatabase} = Kept;
    Kept.openDatabase = (name, factory, ...more) =>
      factory === indexedDB ? Promise.reject(new Error('Internal error')) : openDatabase(name, factory, ...more);
  })())");
  app.browser.Send("Storage.clearDataForOrigin", Json::Object({{"origin", app.address}, {"storageTypes", "all"}}));
  app.browser.WaitUntil("Kept.frame && !Kept.connecting");
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(false));
}

// If a write fails because the disk is completely full, Chromium deletes the site's databases. Tests can't fill a disk,
// so this script makes the page's next write fail, and deletes the database.
static constexpr char fillDisk[] = R"(
  if (top === window) (() => {  // but not in the page's frames
    const {put} = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function() {
      IDBObjectStore.prototype.put = put;
      const {db} = this.transaction;
      db.close();
      indexedDB.deleteDatabase(db.name);
      throw new Error('IO error: 000003.log: FILE_ERROR_NO_SPACE');
    };
  })();)";

// True once the page has replaced the deleted database, from a new frame, and stored all files in it.
static constexpr char isAllStoredAgain[] = "Kept.wasDiskFull && Kept.frame && Kept.isConnected() && !Kept.changed.size";

// Lists which of the two files exist that the next tests write.
static constexpr char existingFiles[] =
    "Module.FS.readdir('/home/kept').filter(name => /child|later/.test(name)).sort()";

TEST_F(ShippedPage, WhatChromiumDeletesOnAFullDiskIsStoredAgain) {
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  app.browser.Evaluate(std::string(fillDisk) + "Module.FS.writeFile('/home/kept/later', 'words')");
  app.browser.WaitUntil(isAllStoredAgain);
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate(existingFiles), Json::List({"child", "later"}));
}

// Deleting a site's data clears its localStorage, and deleting the last hour's data clears sessionStorage. Either may
// only happen shortly after the database is deleted.
TEST_F(ShippedPage, WhatTheUserDeletesOnAFullDiskDoesNotComeBack) {
  app.Open("tables");
  for (const std::string storage : {"localStorage", "sessionStorage"}) {
    WriteFile("child");
    WaitUntilStored();
    app.browser.Evaluate("setTimeout(() => " + storage + ".clear(), 1000);" + fillDisk +
                         "Module.FS.writeFile('/home/kept/later', 'words')");
    app.browser.WaitUntil("performance.now() - Kept.missingSince > 10000");  // the page has tried again by then
    app.Open("tables");
    EXPECT_EQ(app.browser.Evaluate(existingFiles), Json::List()) << storage;
  }
}

// At startup, the page writes a test file. If the disk is full, even that makes Chromium delete the database.
TEST_F(ShippedPage, StartingOnAFullDiskLosesNoFiles) {
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  RunInNewPages(fillDisk);
  app.Open("tables");
  app.browser.WaitUntil(isAllStoredAgain);
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(true));
}

namespace {

class InSafari : public FirstDay {
 protected:
  InSafari() : FirstDay(std::make_unique<WebKit>()) { app.hasTouch = false; }

  // Otherwise, a card for grown-ups would cover the app.
  void CloseCard() {
    app.browser.Open(app.address);
    app.browser.Evaluate("localStorage.setItem('told of home screen', 'yes')");
  }
  // Ends the process that runs the databases, as iPads do. The page can only reach them again through a new frame.
  void KillDatabaseProcess() { static_cast<WebKit&>(app.browser).KillDatabaseProcess(); }
};

}  // namespace

TEST_F(InSafari, StarsAreKeptAfterTheProcessWithTheDatabasesHasEnded) {
  CloseCard();
  GetStarted("tables");
  KillDatabaseProcess();
  ReachPath("tables");
  const std::string stars = Stars();
  EXPECT_NE(stars, "0");

  // When the process ends again, the frame from the first time is no longer of any use. This browser's databases only
  // exist in that process, so now only the page has the data.
  KillDatabaseProcess();
  app.browser.WaitUntil("Kept.isConnected() && !Kept.changed.size");
  CloseCard();
  app.Open("tables");
  ReachPath("tables");
  EXPECT_EQ(Stars(), stars);
}

TEST_F(InSafari, WhatWasDeletedAfterTheProcessWithTheDatabasesHasEndedDoesNotComeBack) {
  CloseCard();
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  KillDatabaseProcess();
  app.browser.WaitUntil("Kept.frame && Kept.isConnected() && !Kept.changed.size");  // all is stored again

  // The user deletes the site's data, which also closes the page's connection.
  app.browser.Evaluate(R"(new Promise(done => {
    Kept.frame.contentWindow.indexedDB.deleteDatabase(Module.storageName).onsuccess = () => done(true);
    Kept.database.close();
  }))");
  WriteFile("child", "more words");
  app.browser.WaitUntil("Kept.isFull || !Kept.changed.size");  // the page has given up, or wrongly stored the file
  CloseCard();
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(false));
}

// In an ordinary window, a database that is missing after that process has ended was deleted by the user. The tests'
// window is private, where databases are lost with the process. So this test makes the page believe that the window is
// an ordinary one, and ending the process then looks like a deletion.
TEST_F(InSafari, WhatWasDeletedWhileThePageHadNoDatabaseDoesNotComeBack) {
  CloseCard();
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  // The page tells an ordinary window by storing a blob in it, which private windows refuse. They do store arrays.
  app.browser.Evaluate("window.Blob = Array, 0");
  KillDatabaseProcess();
  WriteFile("child", "more words");
  app.browser.WaitUntil("Kept.frame && !Kept.connecting");
  CloseCard();
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(false));
}

// While a page is being left, Safari still carries out deletions, but drops anything written together with them.
TEST_F(InSafari, WhatIsRenamedWhileThePageIsLeftIsNotLost) {
  CloseCard();
  app.Open("tables");
  WriteFile("child");
  WaitUntilStored();
  app.Open("tables");  // this page has read the file from the database
  app.browser.Evaluate(R"(document.addEventListener('visibilitychange', () =>
    Module.FS.rename('/home/kept/child', '/home/kept/pupil'), true))");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.readdir('/home/kept').filter(name => /child|pupil/.test(name)).length"),
            Json(1))
      << "the file must have its old name or the new one, but not both";
}

// While the page is being left, it would be too late to try again.
TEST_F(InSafari, SavingOnAFullDeviceIsRetriedBeforeThePageIsLeft) {
  CloseCard();
  app.Open("tables");
  app.browser.Evaluate(R"((() => {
    Kept.noteFull(new Error('No room'));
    Module.FS.writeFile('/home/kept/child', 'words');
  })())");
  app.Open("tables");
  EXPECT_EQ(HasFile("child"), Json(true));
}

// Safari keeps that page in memory as it was.
TEST_F(InSafari, TheNextStartDoesNotWaitForAPageThatWasLeftWhileItStarted) {
  CloseCard();
  app.Open("tables");
  app.browser.Evaluate("(async () => { for (;;) await Kept.readAll(); })(), 0");  // as if it were still starting
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Kept.isFull"), Json(false))
      << "a start that gets no answer from the database for ten seconds says that nothing can be saved";
}

TEST_F(InSafari, APageThatWasLeftWhileItStartedComesBackWithNewerWork) {
  CloseCard();
  app.browser.Open(app.address + "/tables/");
  app.browser.WaitUntil("window.Kept?.database");
  EXPECT_EQ(app.browser.Evaluate("!!Module.calledRun"), Json(false));
  app.Open("tables", "?again");
  WriteFile("child");
  WaitUntilStored();
  app.browser.Evaluate("setTimeout(() => history.back(), 100)");
  app.browser.WaitUntil("!location.search && window.Module?.calledRun");
  app.browser.WaitUntil("Module.FS.analyzePath('/home/kept/child').exists");
}
