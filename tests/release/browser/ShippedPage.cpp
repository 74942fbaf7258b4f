// Tests the app as a web page, by touch in Chromium, from a host that only serves files.
#include "ShippedPage.h"

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"

// The parental gate has boxes instead of a text field, and a tap on them must bring up the device's keyboard.
TEST_F(ShippedPage, ParentalGateOpensTheDevicesKeyboard) {
  GetStarted("english");
  for (const char* name : {"mainMenuButton", "settingsMenuButton", "workProgrammeButton"}) app.Tap(name);
  const std::string code = CodeOfGate();
  app.Tap("parentalGate/modal/messages/boxes");
  app.browser.Send("Input.insertText", Json::Object({{"text", code}}));
  app.Tap("parentalGate/modal/buttons/primaryButton");
  EXPECT_EQ(app.TextOf("modeText"), "Finding the level") << "this is on the page behind the gate";
  app.browser.Picture("page-work-programme");
}

// The browser composes accents and Chinese characters, both for on-screen keyboards and for real ones.
TEST_F(ShippedPage, NamesCanBeTypedInEveryLanguage) {
  auto compose = [this](const std::string& text) {
    const int end = Chars::Length(text);
    app.browser.Send("Input.imeSetComposition",
                     Json::Object({{"text", text}, {"selectionStart", end}, {"selectionEnd", end}}));
  };
  auto type = [this](const std::string& text) { app.browser.Send("Input.insertText", Json::Object({{"text", text}})); };
  auto waitForText = [this](const std::string& text) {
    app.WaitUntil([&] { return app.TextOf("Window/label") == text; }, "the field says " + app.TextOf("Window/label"));
  };

  app.host.On("GET", "/deployment.json",
              [](const HttpRequest&) { return HttpAnswer{.body = R"({"hasAccounts": true})"}; });
  for (const bool hasTouch : {true, false}) {
    app.hasTouch = hasTouch;
    app.Open("tables");
    for (const char* name : {"loginButton", "studentButton", "username/inputField"}) app.Tap(name);
    app.browser.WaitUntil("document.activeElement.matches('input')");

    compose("xiao");
    waitForText("xiao");
    compose("xiao ming");
    type("小明𠮷");
    waitForText("小明𠮷");

    app.browser.PressKey("Backspace");
    compose("´");
    type("Íñi");
    waitForText("小明Íñi");
    app.browser.PressKey("Home");
    type("João");
    waitForText("João小明Íñi");
    app.browser.Picture(hasTouch ? "page-names-by-touch" : "page-names");
  }
}

// The page mustn't have an input field for the password, or the browser would offer to save it.
TEST_F(ShippedPage, EveryCharacterCanBeTypedIntoAPasswordOnAComputer) {
  app.host.On("GET", "/deployment.json",
              [](const HttpRequest&) { return HttpAnswer{.body = R"({"hasAccounts": true})"}; });
  app.hasTouch = false;
  app.Open("tables");
  for (const char* name : {"loginButton", "studentButton", "password/inputField"}) app.Tap(name);
  app.browser.WaitUntil("!document.activeElement.matches('input')");
  const std::vector<std::pair<std::string, std::string>> keys = {
      {"k", "KeyK"}, {"4", "Digit4"}, {"7", "Numpad7"}, {"+", "NumpadAdd"}, {"<", "IntlBackslash"}};
  for (const auto& [text, code] : keys)
    for (const char* type : {"keyDown", "keyUp"})
      app.browser.Send("Input.dispatchKeyEvent",
                       Json::Object({{"type", type}, {"key", text}, {"code", code}, {"text", text}}));
  app.WaitUntil([&] { return app.TextOf("password") == "•••••"; }, "it is " + app.TextOf("password"));
}

// Clips come from the site or from another host. There are too many tunes to fetch them all in advance. Clips that were
// played before the worker was installed are only in the browser's cache.
TEST_F(ShippedPage, PlayedClipsCanBePlayedAgainOffline) {
  // The first clip may stay in the browser's cache. All others mustn't, so that only the worker can have them.
  app.host.On("GET", "/bucket/", [](const HttpRequest& request) {
    return HttpAnswer{.body = request.path,
                      .headers = {{"Access-Control-Allow-Origin", "*"}, {"Cache-Control", "no-store"}}};
  });
  app.host.AnswerNext(
      "GET", "/bucket/",
      {.body = "early",
       .headers = {{"Access-Control-Allow-Origin", "*"}, {"Last-Modified", "Wed, 01 Jan 2020 00:00:00 GMT"}}});
  const std::filesystem::path tunes = Files::ContentFolder().parent_path() / "site/later";
  const std::string tune = "later/" + std::filesystem::directory_iterator(tunes)->path().filename().string();
  const std::string bucket = app.host.Address() + "/bucket";
  const std::string earlyClip = bucket + "/0_question.mp3";
  const std::string clip = bucket + "/1_question.mp3";
  const std::string unplayedClip = bucket + "/2_question.mp3";
  // Returns the clip's content, or "" if it isn't available. Like the app, always asks the host whether it has changed.
  auto load = [&](const std::string& address) {
    return app.browser.Evaluate("fetch('" + address +
                                "', {cache: 'no-cache'}).then(async reply => reply.ok ? await reply.text() : '')");
  };

  app.browser.Open(app.address);
  EXPECT_EQ(load(earlyClip), Json("early"));
  app.browser.Evaluate("navigator.serviceWorker.register('worker.js'), 0");
  app.browser.WaitUntil("navigator.serviceWorker.controller");
  EXPECT_EQ(load(clip), Json("/bucket/1_question.mp3"));
  const Json tunesContent = load(tune);

  // The clip still exists if the host is only busy (503), but not if it's missing there (404).
  for (const auto& [status, content] : {std::pair{503, "/bucket/1_question.mp3"}, {404, ""}}) {
    app.host.AnswerNext("GET", "/bucket/", {.status = status, .headers = {{"Access-Control-Allow-Origin", "*"}}});
    EXPECT_EQ(load(clip), Json(content)) << status;
  }

  app.host.SwitchOff();
  EXPECT_EQ(load(clip), Json("/bucket/1_question.mp3"));
  EXPECT_EQ(load(tune), tunesContent);
  EXPECT_EQ(load(earlyClip), Json("early"));
  EXPECT_EQ(load(unplayedClip), Json(""));
}

// Older versions kept the key in local storage. If a browser is killed, it may lose what a page has put there in its
// last seconds, but none of the app's files. Without the key, the app couldn't read the children's names in them.
TEST_F(ShippedPage, EncryptionKeyMovesFromLocalStorageToTheAppsFiles) {
  auto storedKey = [&] {
    const Json deployment = app.browser.Evaluate(
        "JSON.parse(Module.FS.readFile('/home/.config/kelvra/deployment.json', {encoding: 'utf8'}))");
    return deployment.Get("encryptionKey", "") + "/" + deployment.Get("encryptionIV", "");
  };
  app.browser.Open(app.address);
  app.browser.Evaluate(R"(localStorage.setItem('key pair',
    '{"encryptionKey": "0123456789abcdef0123456789abcdef", "encryptionIV": "fedcba9876543210"}'))");
  GetStarted("english");
  EXPECT_EQ(storedKey(), "0123456789abcdef0123456789abcdef/fedcba9876543210");

  app.browser.KillAndRestart();
  app.browser.Open(app.address);
  app.browser.Evaluate("localStorage.clear()");
  app.Open("english");
  EXPECT_EQ(storedKey(), "0123456789abcdef0123456789abcdef/fedcba9876543210");
}

// The app saves when it goes to the background. If the page is being left or reloaded, there's no later chance.
TEST_F(ShippedPage, LastMomentSavesAreKept) {
  app.Open("tables");
  app.browser.Evaluate(
      "addEventListener('visibilitychange', () => Module.FS.writeFile('/home/kept/last', 'words'), true)");
  app.Open("tables");
  EXPECT_EQ(HasFile("last"), Json(true));
}

TEST_F(ShippedPage, FullStorageIsReportedAtTheStart) {
  app.browser.Send("Storage.overrideQuotaForOrigin", Json::Object({{"origin", app.address}, {"quotaSize", 1000}}));
  app.Open("english");
  EXPECT_EQ(app.TextOf("okPopup/card/heading/titleText"), "Nothing can be saved");
  app.browser.Picture("page-storage-is-full");
}

// The page chooses its language before the app has loaded.
TEST_F(ShippedPage, PageUsesTheSameLanguageAsTheApp) {
  struct Case {
    std::string browserLanguage, product, title, button;
  };
  const Case cases[] = {{"es-MX", "tables", "Tablas", "Empezar"},   {"pt-PT", "tables", "Tabuada", "Começar"},
                        {"zh-CN", "tables", "乘法口诀", "开始"},    {"zh-TW", "tables", "Times Tables", "Get started"},
                        {"es-ES", "maths", "Maths", "Get started"}, {"en-US", "maths", "Math", "Get started"}};
  for (const auto& [browserLanguage, product, title, button] : cases) {
    SCOPED_TRACE(browserLanguage + " " + product);
    const Json userAgent = app.browser.Evaluate("navigator.userAgent");
    app.browser.Send("Emulation.setUserAgentOverride",
                     Json::Object({{"userAgent", userAgent}, {"acceptLanguage", browserLanguage}}));
    app.Open(product);
    EXPECT_EQ(app.TextOf("getStartedButton"), button);
    EXPECT_EQ(app.browser.Evaluate("document.title"), Json(title));
  }
}

TEST_F(ShippedPage, PreviewOfAMissingLessonShowsAMessage) {
  for (const std::string address : {"maths/?preview=99999", "tables/?preview"}) {
    SCOPED_TRACE(address);
    app.browser.Open(app.address + "/" + address);
    app.browser.WaitUntil("document.querySelector('#message').textContent");
    EXPECT_EQ(app.browser.Text("#message"), "I can’t find a lesson at this address.");
  }
  app.browser.Picture("page-without-a-lesson");
}

// The character on the first screen grows with the window, for example when a phone's browser hides its address bar. On
// other systems, a thread redraws large pictures. In a browser, the app would wait for that thread forever.
TEST_F(ShippedPage, AppContinuesAfterResizingALargeDrawing) {
  app.browser.Resize({.width = 844, .height = 390, .density = 3});
  app.Open("tables");
  app.WaitUntil([&] { return app.CanPress("getStartedButton"); }, "the first screen is not there");
  app.browser.Resize({.width = 932, .height = 430, .density = 3});
  app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"});
}

// If the notch changes sides or a bar appears, the window keeps its size.
TEST_F(ShippedPage, PictureIsNotStretchedWhenOnlyTheSafeAreaChanges) {
  app.Open("tables");
  const Json notch = Json::Object({{"left", 100}, {"leftMax", 100}});
  app.browser.Send("Emulation.setSafeAreaInsetsOverride", Json::Object({{"insets", notch}}));
  app.browser.WaitUntil("Module.canvas.clientWidth === innerWidth - 100");
  app.browser.WaitUntil("Module.canvas.width === Module.canvas.clientWidth");
}
