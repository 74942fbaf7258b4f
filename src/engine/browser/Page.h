// The functions that the program and its scripts call in each other. They are linked together: see README.md.
#pragma once

#include <cstdlib>
#include <string>

extern "C" {

// storage.js: saves everything that has changed since the last call.
void FlushStorage();
bool BrowserStorageIsFull();
void RequestPersistentBrowserStorage();  // asks the browser not to delete our data, but only once per launch

// web.js. `headers` has the names and values on alternating lines. `length` is -1 if there is no body.
void StartTransfer(int id, const char* address, const char* headers, const char* body, int length, double connectLimit,
                   double stallLimit, double timeLimit, double sizeLimit);
// Called by web.js. `body` was allocated with malloc. If `status` is 0, `error` says why.
void OnTransferEnded(int id, int status, char* body, int length, const char* error);

// page.js. The strings are allocated with malloc: see CopyAndFree.
bool PreservesDrawingBuffer();
char* BrowserUserAgent();
bool BrowserIsOnline();
bool HasSiblingApp(const char* program);
bool OpenSiblingApp(const char* program, const char* link);
char* TakeLinkFromLaunch();
char* TakeLinkFromOtherTab();                      // the link that a second tab has passed on, or null
float DownloadProgressUpToFile(const char* path);  // how much of the content up to this file has arrived, from 0 to 1
int StartOrCheckFileDownload(const char* path);    // returns a DownloadState
bool PageCoversApp();

// tabs.js
void OpenTab(const char* address);  // if the browser refuses, the page offers a link to click on

// host.js. The first line of a message is its origin. If there is no message, the functions return null.
bool HasHostPage();
char* NextHostMessage();
void SendToHostPage(const char* origin, const char* text);
bool LaunchFullApp(const char* message);  // in the same format, or empty
char* TakeMessageFromBeforeReload();      // the message passed to LaunchFullApp before the page was reloaded

// typing.js
bool HasTouchKeyboard();
bool TouchKeyboardIsVisible();
// Called by typing.js. Positions are in the page's units, relative to the top left of the canvas.
struct PageField {
  float left, top, width, height;
  int layout, isSecret;
};
bool FindTappedField(float x, float y, float canvasElementWidth, float canvasElementHeight, PageField* found);
bool FindFocusedField(float canvasElementWidth, float canvasElementHeight, PageField* found);
char* SelectedText();  // of the focused field; allocated with malloc
void OnTextTypedInField(const char* text);
void OnFieldKeyPressed(int code);
void SelectAllInField();
void ClearFieldFocus();

// finder.js
void InstallFindOnCanvas();
// Called by finder.js. Returns the visible objects with this name or path as JSON, allocated with malloc.
char* FindOnCanvasAsJson(const char* path, float canvasElementWidth, float canvasElementHeight);

// Called by page.js when the page is hidden or shown again.
void SetAppInBackground(bool inBackground);
// Returns true if there is anything to press. Called by the page, which covers the app until then.
bool AppIsInteractive();
}

inline std::string CopyAndFree(char* text) {
  std::string copy = text;
  std::free(text);
  return copy;
}
