// What the program and the scripts beside it call of each other. They are linked into one: see README.md.
#pragma once

#include <cstdlib>
#include <string>

extern "C" {

// storage.js: what was written since the last call goes to the disk.
void KeepChanges();
bool DeviceHasNoRoom();
void AskToStay();  // once in each start

// web.js. `headers` are lines, names and values in turn; without a body `length` is -1.
void StartTransfer(int id, const char* address, const char* headers, const char* body, int length, double connectLimit,
                   double stallLimit, double timeLimit, double sizeLimit);
// Called by web.js. The body was made with malloc; without a status, `error` says why.
void TransferEnded(int id, int status, char* body, int length, const char* error);

// page.js. Texts come from malloc: see TakeText.
bool KeepsItsCanvas();
char* BrowserName();
char* BrowserLanguage();
bool BrowserIsOnline();
bool HasSibling(const char* program);
bool OpenSibling(const char* program, const char* link);
char* LinkOfStart();
char* HandedLink();                   // null: none
float FileArrived(const char* path);  // and all that comes before it, from 0 to 1
int LaterArrived(const char* path);   // an Arrival
bool PageCoversApp();

// tabs.js
void OpenTab(const char* address);  // at once, or the page offers it

// host.js. The message has its origin in the first line; null: none.
bool HasHostPage();
char* NextHostMessage();
void SendToHostPage(const char* origin, const char* text);
bool BeginWholeApp(const char* message);  // in the same form; empty: none
char* HandedMessage();                    // with which the whole app has begun

// typing.js
bool HasTouchKeyboard();
bool TouchKeyboardIsUp();
// Called by typing.js. Places are in the page's units, from its top left.
struct PageField {
  float left, top, width, height;
  int layout, isSecret;
};
bool TappedField(float x, float y, float width, float height, PageField* found);
bool FocusedField(float width, float height, PageField* found);
char* SelectedText();  // from malloc; of the chosen field
void FieldTyped(const char* text);
void FieldKey(int code);
void SelectFieldText();
void EndTyping();

// finder.js
void OfferFinder();
// Called by finder.js: what is shown under this name, as JSON from malloc.
char* FindOnCanvas(const char* path, float width, float height);

// Called by page.js, when the page is hidden or shown again.
void PutAway(bool isAway);
// Called by the page, which covers the app until then: whether a finger would find anything to press.
bool AppListens();
}

inline std::string TakeText(char* text) {
  std::string copy = text;
  std::free(text);
  return copy;
}
