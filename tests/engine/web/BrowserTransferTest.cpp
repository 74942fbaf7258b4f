#include <gtest/gtest.h>

#include "engine/storage/Files.h"
#include "support/browser/Browser.h"

// Runs web.js without the rest of the program, and on a clock of its own, so that a minute takes no time.
static constexpr char fakeProgram[] = R"(
  const LibraryManager = {}, HEAPU8 = new Uint8Array(300000), UTF8ToString = text => text;
  const stringToNewUTF8 = text => text, _malloc = () => 0, _free = () => {};
  let functions, tick, sendHeaders, endReply, outcome = '';
  const mergeInto = (library, added) => functions = added;
  const setInterval = call => tick = call, clearInterval = () => tick = () => {};
  const fetch = (address, {signal}) => new Promise((resolve, reject) => {
    signal.onabort = () => reject('aborted');
    sendHeaders = () => resolve(new Response(new ReadableStream({start: stream => {
      signal.onabort = () => stream.error('aborted');
      endReply = () => stream.close();
    }})));
  });
  const _OnTransferEnded = (id, status, content, length, error) => outcome = error || 'HTTP status ' + status;
  const letProgramReact = () => new Promise(done => setTimeout(done, 50));
  const wait = async seconds => {
    for (let ticks = 0; ticks < 4 * seconds; ++ticks) tick();
    await letProgramReact();
  };
)";

// The child's document can take longer to send than the backend may take to answer.
TEST(BrowserTransfer, UploadHasTimeToFinishOnASlowLine) {
  Browser browser;
  const std::string program = fakeProgram + Files::Read("src/engine/browser/web.js").value();
  auto upload = [&](const std::string& events) {
    // These limits are in seconds and in bytes of the reply. For sending 300,000 bytes, there are 18 seconds more.
    const std::string start = R"(
      const connectLimit = 5, stallLimit = 5, timeLimit = 20, sizeLimit = 9;
      functions.StartTransfer(1, 'https://backend.example', '', 0, HEAPU8.length,
                              connectLimit, stallLimit, timeLimit, sizeLimit);
    )";
    return browser.Evaluate("(async () => {" + program + start + events + "return outcome; })()").As<std::string>();
  };
  const std::string replyAfterTenSeconds = R"(
    await wait(10);
    sendHeaders();
    await letProgramReact();
    await wait(1);
    endReply();
    await letProgramReact();
  )";
  EXPECT_EQ(upload(replyAfterTenSeconds), "HTTP status 200");
  EXPECT_EQ(upload("await wait(60);"), "Timeout was reached") << "even if the network is dead, the upload must end";
}
