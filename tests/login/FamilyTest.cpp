// Tests a family on its device: the children, their tiles, and visitors.
#include "engine/objects/Stage.h"
#include "login/AccountTest.h"
#include "login/LoginNavigation.h"
#include "login/signin/StudentTiles.h"

TEST_F(AccountTest, ParentCanAddASiblingWithTheSameCurriculum) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco"}})");
  LogInAsPat();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->CreateNewStudent();  // skips the parental gate
  app->Wait(3);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent") << "or the next start would sign the family out";
  TypeInto("createChildView/form/content/firstNameInput", " tom ");  // phone keyboards often add trailing spaces
  Next();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Tom");
  EXPECT_EQ(UserManager::student->family_id, patsFamilyId);
  EXPECT_EQ(State::GetJsonProperty("countryCode", "universal", ""), "sco");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("sam7"));
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
}

TEST_F(AccountTest, LongFirstNamesFitOnTheTiles) {
  GoOnline();
  LogInAsPat();
  const Ref<Text> label = app->Find(firstTile)->GetInSubtree<Text>();
  for (const char* name : {"Abdulrahman", "Muhammad-Ibrahim", "Oluwafunmilayo"}) {
    label->SetText(name);
    app->PictureInAllShapes(fmt::format("tile-{}", name));
  }
}

TEST_F(AccountTest, ChildAddedOnAnotherTabletGetsATileAndIsNotDuplicated) {
  GoOnline();
  LogInAsPat();
  ReplaceSamByZoeElsewhere();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  // At first, the parent only sees the new tile, because they may have been about to add the same child. If they tap
  // again, the sign-up opens.
  for (const bool opensSignUp : {false, true}) {
    tiles->CreateNewStudent();
    app->Wait(3);
    ASSERT_EQ(tiles->studentTiles.size(), 1u);
    EXPECT_EQ(LabelOfTile(0), "Zoe");
    EXPECT_EQ(SignUpManager::Instance->curriculumSelectionView->IsVisible(), opensSignUp);
  }
}

TEST_F(AccountTest, TileStillWorksIfOneRequestFails) {
  GoOnline();
  LogInAsPat();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 500});
  TapFirstTile();
  EXPECT_EQ(Scenes::Active(), "MainMenu") << "the child doesn't know the parent's password";
}

TEST_F(AccountTest, ChildDeletedOnAnotherDeviceLosesTheirTile) {
  GoOnline();
  LogInAsPat();
  ReplaceSamByZoeElsewhere();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 500});  // the app tries again
  Tap(firstTile);
  app->Wait(3);
  const auto tiles = app->Get<StudentTiles>("studentTilesView");
  ASSERT_EQ(tiles->studentTiles.size(), 1u);
  EXPECT_EQ(LabelOfTile(0), "Zoe");
  EXPECT_FALSE(tiles->choiceModal->object->IsActive());
}

TEST_F(AccountTest, FamilyFromAnotherProductIsStillSignedInTheNextDay) {
  GoOnline();
  Open("english", linkOfPat);
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  CloseFor(std::chrono::days(1));
  Open("english");
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  TapFirstTile();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(AccountTest, FamilyKeepsItsTilesWhenAChildSwitchesProductsOffline) {
  GoOnline();
  LogInAsPat();
  TapFirstTile();
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", linkOfSam);
  GoOnOffline();
  ExpectTilesTomorrow();
}

// The other product hasn't noticed yet that the network is back, so its link names the child instead of the parent.
TEST_F(AccountTest, FamilyKeepsItsTilesIfTheOtherProductStillSeemsOffline) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  Open("english", linkOfSam);
  WaitForLoad();
  ExpectTilesTomorrow();
}

// The pupil may be a sibling with a school account.
TEST_F(AccountTest, FamilyKeepsItsTilesWhenAPupilSwitchesProducts) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  Open("english", linkOfKim);
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "kim8");
  ExpectTilesTomorrow();
}

TEST_F(AccountTest, FamilyKeepsItsTilesWhenAPupilSwitchesProductsOffline) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  Open("english", linkOfKim);  // stores the pupil on this device
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", linkOfKim);
  GoOnOffline();
  EXPECT_FALSE(UserManager::parent) << "the pupil has joined the family";
  ExpectTilesTomorrow();
}

// The other product hasn't noticed yet that the network is gone, so its link names the parent, who can't sign in.
TEST_F(AccountTest, FamilyKeepsItsTilesIfTheOtherProductStillSeemsOnline) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", linkOfPat);
  EXPECT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  EXPECT_FALSE(app->Get<View>("parentLoginView")->IsShown());
}

// This happens at home, after opening a teacher's link. Without the tiles, a child who taps "Get started" there would
// sign the family out.
TEST_F(AccountTest, FamilyKeepsItsTilesAfterLeavingATeachersLink) {
  GoOnline();
  LogInAsPat();
  FollowLink("app://classcode");
  Tap("classCodeView/form/backButton");
  WaitForLoad();
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  TapFirstTile();
  ExpectTilesTomorrow();
}

TEST_F(AccountTest, FamilyGetsItsTilesBackIfAChildDoesntKnowTheClassCode) {
  GoOnline();
  LogInAsPat();
  LogInAsSamThroughTeachersLink();
  Tap("classCodeView/form/backButton");  // to the page before the login
  Tap("classCodeView/form/backButton");
  WaitForLoad();
  EXPECT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  EXPECT_FALSE(UserManager::student);
}

TEST_F(AccountTest, FamilyKeepsItsTilesWhenAChildJoinsAClass) {
  GoOnline();
  LogInAsPat();
  LogInAsSamThroughTeachersLink();
  TypeInto("classCode", "hill3");
  Tap("classCodeView/form/goButton");  // shows the class
  app->Wait(5);
  Tap("classCodeView/form/goButton");  // joins it
  app->Wait(5);
  WaitForLoad();
  constexpr int class3 = 41;
  EXPECT_EQ(UserManager::student->class_id, class3);
  ExpectTilesTomorrow();
}

// If the tile stopped working, the child would need the parent's password.
TEST_F(AccountTest, TileStillWorksAfterTheChildsUserNameHasChanged) {
  GoOnline();
  LogInAsPat();
  const Student sam = StudentDAO::Instance->GetStudentFromUsername("sam7").value();
  NetworkManager::Instance->UpdateMySettings(sam.id, sam.api_token, {.username = "samuel7"});
  app->Wait(1);
  TapFirstTile();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->username, "samuel7");
}

// The family has come over from another app, where it has its account.
TEST_F(AccountTest, AddingAChildDoesntAffectAGuestsWork) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco"}})");
  BeginAsGuest();
  FollowLink(linkOfPat);
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  TypeInto("createChildView/form/content/firstNameInput", "tom");
  Next();
  WaitForLoad();
  ASSERT_EQ(UserManager::student->first_name, "Tom");
  EXPECT_EQ(Points(), 0);

  SceneParameters::LoadScene("Login");
  WaitForLoad();
  Stage::Scene().GetInSubtree<LoginNavigation>(true)->GetStartedButtonOnClick();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), guestsStars);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "signup") << "the next start wouldn't find the guest";
}

TEST_F(AccountTest, ChildCanBeAddedAfterAFailedAttempt) {
  GoOnline();
  LogInAsPat();
  auto openFormForNewChild = [&] {
    app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
    app->Wait(3);
    Next();  // chooses the curriculum
    ASSERT_TRUE(SignUpManager::Instance->createChildView->IsVisible());
  };
  ASSERT_NO_FATAL_FAILURE(openFormForNewChild());
  TypeInto("createChildView/form/content/firstNameInput", "tom");
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.status = 500});
  Next();
  app->Wait(2);
  Tap("signUp/choiceModal/modal/closeButton");
  Tap("signUp/baseView/form/backButton");
  EXPECT_FALSE(UserManager::student) << "Tom could use the app without an account, and would lose his work";

  ASSERT_NO_FATAL_FAILURE(openFormForNewChild());
  Next();  // the form still has Tom's name
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Tom");
}

TEST_F(AccountTest, NewChildIsNotDuplicatedIfTheSignInFails) {
  GoOnline();
  LogInAsPat();
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  Next();  // chooses the curriculum
  TypeInto("createChildView/form/content/firstNameInput", "tom");
  for (int tries = 0; tries < 2; ++tries)
    backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 500});
  Next();
  WaitForLoad();
  Tap("Login/choiceModal/modal/closeButton");
  app->Picture("account-new-tile");
  EXPECT_FALSE(SignUpManager::Instance->createChildView->IsVisible());
  const auto& tiles = app->Get<StudentTiles>("studentTilesView")->studentTiles;
  ASSERT_EQ(tiles.size(), 2u);
  app->Tap(tiles[1]);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Tom");
}

// Not every backend insists on a name for each child.
TEST_F(AccountTest, ProfileWithoutANameGetsOneInsteadOfASecondAccount) {
  GoOnline();
  LogInAsPat();
  TapFirstTile();
  UserManager::student->first_name.reset();
  SignUpManager::Instance->Show(SignUpManager::Instance->createChildView);
  TypeInto("createChildView/form/content/firstNameInput", "tom");

  backend->server.AnswerNext("POST", "/api/updatemysettings", {.status = 500});
  Next();
  app->Wait(2);
  Tap("signUp/choiceModal/modal/closeButton");
  Next();  // tries again
  app->Wait(2);
  EXPECT_FALSE(SignUpManager::Instance->createChildView->IsVisible());
  EXPECT_EQ(TextOf("studentNameText"), "Tom");

  ExpectTilesTomorrow();
  EXPECT_EQ(app->Get<StudentTiles>("studentTilesView")->studentTiles.size(), 1u);
  EXPECT_EQ(LabelOfTile(0), "Tom");
}

// After a sign-in on the web pages, the parent's ID isn't stored. If the app needed it on its return, it would sign the
// family out.
TEST_F(AccountTest, FamilyStaysSignedInAfterSwitchingApps) {
  GoOnline();
  LogInAsPat();
  StoredSettings::Delete("lastLoggedInUserID");
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  app->MoveToBackground();
  app->MoveToForeground();
  app->Wait(4);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent");
  EXPECT_TRUE(SignUpManager::Instance->curriculumSelectionView->IsVisible()) << "the form for a new child has closed";
}

TEST_F(AccountTest, FamilyThatHasSignedOutNeedsThePasswordAgain) {
  GoOnline();
  LogInAsPat();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->BackButtonOnClick();
  app->Wait(1);
  app->Tap(tiles->choiceModal->primaryButton);
  app->Wait(1);
  EXPECT_FALSE(UserManager::parent) << "a child who taps \"Get started\" would join the family";
  EXPECT_EQ(app->Get<TextField>("parentLoginView/form/card/content/fields/password/inputField")->GetText(), "");
}

TEST_F(AccountTest, FamilyCannotHaveMoreThanSixChildren) {
  Open("english");
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  for (size_t children : {0, 1, 5, 6}) {
    tiles->PopulateStudentTiles({}, std::vector<Student>(children));
    EXPECT_EQ(tiles->studentTiles.size(), children);
    EXPECT_EQ(tiles->addAChildTile->IsActive(), children < 6) << children;
  }
}

TEST_F(AccountTest, HomeAndSchoolTilesOfTheSameChildLookDifferent) {
  Open("english");
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  const Student homeAccount = {.id = 1, .username = "alexander4711", .first_name = "Alexander"};
  const Student brother = {.id = 2, .username = "ben4712", .first_name = "Ben"};
  const Student schoolAccount = {.id = 3, .username = "alexander", .first_name = "alexander"};
  tiles->PopulateStudentTiles({}, {homeAccount, brother, schoolAccount});
  app->Wait(0.5);
  app->Picture("account-namesakes");
  // Each account's user name is below the first name.
  EXPECT_TRUE(LabelOfTile(0).starts_with("Alexander\n") && LabelOfTile(0).contains("alexander4711"));
  EXPECT_TRUE(LabelOfTile(2).starts_with("alexander\n") && LabelOfTile(2).contains(">alexander<"));
  EXPECT_EQ(LabelOfTile(1), "Ben") << "there's only one Ben";
}

TEST_F(AccountTest, NewSiblingDoesntChangeTheOthersAnimals) {
  Open("english");
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  auto animalOf = [&](size_t tile) {
    return tiles->studentTiles[tile]->object->Find("face/animal")->Get<Image>()->GetPicture();
  };
  tiles->PopulateStudentTiles({}, {{.id = 8, .first_name = "Maya"}, {.id = 5, .first_name = "Leo"}});
  const Picture animalOfMaya = animalOf(0);
  const Picture animalOfLeo = animalOf(1);
  EXPECT_NE(animalOfMaya, animalOfLeo);

  tiles->PopulateStudentTiles(
      {}, {{.id = 9, .first_name = "Ben"}, {.id = 5, .first_name = "Leo"}, {.id = 8, .first_name = "Maya"}});
  EXPECT_EQ(animalOf(1), animalOfLeo);
  EXPECT_EQ(animalOf(2), animalOfMaya);
  EXPECT_NE(animalOf(0), animalOfLeo);
  EXPECT_NE(animalOf(0), animalOfMaya);
  app->Wait(0.5);
  app->PictureInAllShapes("account-animals");
}

TEST_F(AccountTest, TileForAddingAChildIsVisible) {
  Open("english");
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  constexpr float wholeTile = 350, wholeTileInTwoRows = 306;  // tiles are lower if there are two rows
  constexpr float halfTile = 150;                             // is enough on a phone, whose screen is very low
  struct {
    std::string device;
    int width, height, children;
    float minVisibleHeight;
  } families[] = {{"tablet", 1024, 768, 3, wholeTile},
                  {"tablet", 1024, 768, 5, wholeTileInTwoRows},
                  {"computer", 1280, 727, 4, wholeTileInTwoRows},
                  {"phone", 1560, 720, 5, halfTile}};
  for (const auto& [device, width, height, children, minVisibleHeight] : families) {
    app->Resize(width, height);
    tiles->PopulateStudentTiles({}, std::vector<Student>(children));
    app->Wait(0.2);
    const float bottomOfView = app->Find("tilesScroll")->CanvasBounds().Bottom();
    const Rect tile = tiles->addAChildTile->CanvasBounds();
    const float visibleHeight = tile.Top() - std::max(bottomOfView, tile.Bottom());
    EXPECT_GE(visibleHeight, minVisibleHeight - 0.1f) << device << " with " << children;
  }
}
