// Besides the whole app, there are two "small flavours", in which nobody signs in and nothing is recorded. One asks
// visitors five sample questions and then offers them the whole app. The other is a preview of a single lesson. If the
// app is embedded in a web page, the page can choose the questions or the lesson.
#pragma once

struct FlavourRequest {
  enum Kind { WholeApp, SampleQuestions, PreviewExtras } kind = WholeApp;
  int number = -1;  // the school year or the lesson's concept ID; -1 lets the product or the web page choose
};

namespace Flavours {

void Choose(FlavourRequest request);  // call this before StartApp
void Apply();                         // called by StartApp once the product is known

}  // namespace Flavours
