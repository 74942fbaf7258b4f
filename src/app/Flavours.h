// The app has two small flavours, where nobody signs in and nothing is recorded: five sample questions for visitors,
// whose results lead to the whole app, and the preview of a lesson. A web page around the app can choose what they
// show.
#pragma once

struct FlavourRequest {
  enum Kind { WholeApp, SampleQuestions, PreviewExtras } kind = WholeApp;
  int number = -1;  // the school year or the lesson's concept ID; -1 lets the product or the web page choose
};

namespace Flavours {

void Choose(FlavourRequest request);  // call this before the app starts
void Apply();                         // called by the start once the product is known

}  // namespace Flavours
