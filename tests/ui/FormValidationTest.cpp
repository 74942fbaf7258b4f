#include "core/Constants.h"
#include "localisation/Terms.h"
#include "network/NetworkTest.h"
#include "ui/forms/FormValidation.h"

namespace {
struct FormValidationTest : NetworkTest {
  Ref<SceneObject> form = Instantiate({"ui/Form"}, &Stage::Scene());
  Ref<RichTextField> field = form->Find("first/inputField")->Get<RichTextField>();
  Ref<TextField> plainField = form->Find("plain")->Get<TextField>();
  Ref<FormValidation> rules = form->Add<FormValidation>();
  Ref<Dictionaries> words = form->Add<Dictionaries>();

  std::string Message(const FormValidation::FormValidationResponse& response) {
    EXPECT_EQ(response.validated, !response.message);
    return response.message.value_or("");
  }
  std::string Email(const std::string& text) {
    field->SetText(text);
    return Message(Finish(rules->EmailValidation(field, Constants::Parent)));
  }
  std::string Username(const std::string& text) {
    field->SetText(text);
    return Message(Finish(rules->UsernameValidation(field, words)));
  }
  void GoOffline() {
    backend->server.SwitchOff();
    Client().internetIsAvailable = false;
  }
};
constexpr char invalidEmail[] = "Please check this email address.";
}  // namespace

TEST_F(FormValidationTest, Names) {
  Finish(words->LoadBadWords(true));
  const char *accepted = "", *rude = "Please choose another name.";
  struct {
    const char *name, *message;
  } cases[] = {{"Sam", accepted},
               {"Arsenia", accepted},
               // Only an empty field counts as no name.
               {" ", accepted},
               {"", "Please type a name."},
               // Digits can stand for letters, but 3 is never read as an E.
               {"bum", rude},
               {"8um", rude},
               {"B0gey", rude},
               {"b0g3y", accepted},
               // Real names may contain a rude word, or be one.
               {"Bumble", accepted},
               {"Harshit", accepted},
               {"Aisha Butt", accepted},
               {"Cassandra", accepted},
               {"Nazir", accepted},
               {"Hancock", accepted},
               {"Dildora ", accepted},
               {"Semen", accepted},
               // These aren't names.
               {"semen!", rude},
               {"dildo7", rude},
               {"sh1t", rude},
               // The worst words aren't even accepted inside others.
               {"xFuckx", rude},
               {"xBirdbrainx", rude}};
  for (auto& [name, message] : cases) {
    field->SetText(name);
    EXPECT_EQ(Message(rules->NameValidation(field, words)), message) << name;
  }
}

TEST_F(FormValidationTest, EmailAddresses) {
  const char* const validAddresses[] = {"sam@example.org", "SAM.Hill+1@Mail.Example.ORG", "\"sam hill\"@example.org",
                                        "a@[127.0.0.1]"};
  for (const char* right : validAddresses) EXPECT_EQ(Email(right), "") << right;
  for (const char* wrong :
       {"", "sam", "sam@", "@example.org", "sam..hill@example.org", ".sam@example.org", "sam.@example.org",
        "sam@example.o", "sam@example", "sam hill@example.org", "sam@example.org\n"})
    EXPECT_EQ(Email(wrong), invalidEmail) << wrong;
  const std::string manyDashes(20000, '-');  // the pattern has to backtrack over all of them
  EXPECT_EQ(Email("a" + manyDashes + "!@"), invalidEmail);
  EXPECT_EQ(backend->ReceivedBodies("checkusername").size(), std::size(validAddresses)) << "invalid ones aren't sent";
}

TEST_F(FormValidationTest, ParentWithAnAccountIsAskedForItsPassword) {
  EXPECT_EQ(Email("pat@example.org"), "This account already exists. Type its password.");
  EXPECT_EQ(backend->ReceivedBodies("checkusername").back().Get("type", 0), int(Constants::Parent));
}

TEST_F(FormValidationTest, ParentIsAskedToTryAgainAfterAnUnreadableReply) {
  for (const HttpAnswer& answer : {HttpAnswer{.body = "<html>"}, HttpAnswer{.status = 500}}) {
    backend->server.AnswerNext("POST", "/api/checkusername", answer);
    EXPECT_EQ(Email("sam@example.org"), Terms::messageSomethingWentWrongPleaseTryAgain()) << answer.status;
  }
}

TEST_F(FormValidationTest, UserNames) {
  EXPECT_EQ(Username(""), "Please type a name.");
  for (char character : std::string(" @\\'\"&"))
    EXPECT_EQ(Username(std::string("sam") + character), "A username must not contain spaces or any of @ \\ ' \" &");
  EXPECT_EQ(backend->ReceivedBodies("checkusername").size(), 0u);

  EXPECT_EQ(Username("sam8"), "");
  EXPECT_EQ(Username("sam7"), "This username is taken.");
  backend->server.AnswerNext("POST", "/api/checkusername",
                             {.body = R"({"error": true, "message": "Come back later", "data": null})"});
  EXPECT_EQ(Username("sam9"), "Come back later");

  GoOffline();
  EXPECT_EQ(Username("sam9"), "You are not connected to the internet.");
}

TEST_F(FormValidationTest, InvalidEmailAddressIsRefusedEvenOffline) {
  GoOffline();
  EXPECT_EQ(Email("sam@"), invalidEmail);
}

// Adults need eight characters with a capital and a digit, of any script. In the settings, an empty field keeps the old
// password. Children need three characters with a digit, or no password at all.
TEST_F(FormValidationTest, Passwords) {
  struct {
    const char* password;
    bool isValidInForm, isValidInSettings, isValidForChild;
  } cases[] = {{"Kites-42", true, true, true},  {"kites-42", false, false, true}, {"Kites-ab", false, false, false},
               {"Kite-42", false, false, true}, {"", false, true, true},          {"ÉTÉ été ٣", true, true, true},
               {"ab1", false, false, true},     {"abc", false, false, false},     {"12", false, false, false}};
  for (const auto& [password, isValidInForm, isValidInSettings, isValidForChild] : cases) {
    field->SetText(password);
    plainField->SetText(password);
    EXPECT_EQ(rules->PasswordValidation(field).validated, isValidInForm) << password;
    EXPECT_EQ(rules->PasswordValidation(plainField).validated, isValidInSettings) << password;
    EXPECT_EQ(rules->StudentPasswordValidation(field).validated, isValidForChild) << password;
  }
}
