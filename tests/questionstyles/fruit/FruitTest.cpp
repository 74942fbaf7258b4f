#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"

TEST(FruitTest, OnlyFruitDroppedNearTheBasketCountsAndOnlyOnce) {
  StyleDriver child({.question_type = "dd", .a = "2", .b = "5"});  // two of five apples
  const Vec2 home = child.Find("fruit2")->Position();
  child.Drag("fruit2", home - Vec2(400, 200));  // not near the basket
  child.Settle();
  EXPECT_LT(Distance(child.Find("fruit2")->Position(), home), 1);
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "the basket is empty";

  for (int times = 0; times < 2; ++times) {
    child.Drag("fruit0", "basket0/mouth");
    child.Wait(2);
  }
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong()) << "there's only one fruit in the basket";
  child.Drag("fruit1", "basket0/mouth");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(FruitTest, FruitDroppedSlightlyBelowTheTreeReturnsToIt) {
  StyleDriver child({.question_type = "dd", .a = "1", .b = "5"});
  const Vec2 home = child.Find("fruit2")->Position();
  child.Drag("fruit2", "basket0/mouth");
  child.Wait(2);
  child.Drag("fruit2", home - Vec2(0, 30));
  child.Settle();
  EXPECT_LT(Distance(child.Find("fruit2")->Position(), home), 1);
}

TEST(FruitTest, SecondPartStartsOnceAndReturnsAHeldFruit) {
  // One of the six apples is in the basket at first, and two more are needed.
  StyleDriver child({.question = "Add 2.|And now?", .question_type = "ddmc", .a = "1", .b = "6", .c = "3|4", .d = "2"});
  const float groundBefore = child.Find("ground")->LocalPosition().y;
  const Vec2 basket = child.Find("basket0/mouth")->Position();
  const Vec2 aboveBasket = basket + Vec2(0, 240);
  child.Drag("fruit1", aboveBasket);
  child.Drag("fruit2", aboveBasket);
  child.Press("fruit4");
  child.MoveTo(basket + Vec2(600, 0));
  child.Wait(2.5);  // the second part starts in the meantime
  child.Release();
  child.Settle();

  EXPECT_EQ(child.screen->readings, 1);
  constexpr float roomForAnswers = 100;  // the ground rises by this much, but only once
  EXPECT_NEAR(child.Find("ground")->LocalPosition().y, groundBefore + roomForAnswers, 1);

  // The held fruit is on the tree again, next to one that was never touched.
  EXPECT_NEAR(child.Find("fruit4")->Position().y, child.Find("fruit5")->Position().y, 1);
  EXPECT_FLOAT_EQ(child.Find("fruit4")->Scale().x, 1);
}

TEST(FruitTest, SecondPartIsReadAloudWithoutAMessageIfTheDeviceIsOffline) {
  StyleDriver child(
      {.id = 7, .question = "Add 2.|And now?", .question_type = "ddmc", .a = "1", .b = "6", .c = "3|4", .d = "2"});
  for (const char* apple : {"fruit1", "fruit2"}) child.Drag(apple, "basket0/mouth");
  child.Wait(2.5);
  EXPECT_EQ(child.screen->readings, 1);
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"7_questionB"});
  EXPECT_FALSE(child.screen->saysWhenOffline) << "the child hasn't pressed the speaker";
}

TEST(FruitTest, SecondPartStartsImmediatelyIfNoFruitIsNeeded) {
  StyleDriver child({.question = "Add 0.|And now?", .question_type = "ddmc", .a = "3", .b = "6", .c = "3|4", .d = "0"});
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(FruitTest, LargePileFitsIntoItsBasket) {
  // The child should share 20 apples between five baskets, but first puts ten into one.
  StyleDriver child({.question = "Share.|How many?", .question_type = "dm", .a = "5", .b = "20", .c = "4|5"});
  for (int i = 0; i < 10; ++i) child.Drag("fruit" + std::to_string(i), "basket0/mouth");
  child.Wait(4);
  const Ref<SceneObject> basket = child.Find("basket0");
  for (int i = 0; i < 10; ++i) {
    const Vec2 fruitInBasket = child.Find("fruit" + std::to_string(i))->ConvertPointTo(*basket, {});
    EXPECT_LT(std::abs(fruitInBasket.x), basket->Width() / 2) << i;
  }

  child.AnswerRight();  // takes the surplus apples out again
  EXPECT_TRUE(child.IsCorrect());
  child.Picture("fruit-shared");
}

TEST(FruitTest, DoneIsIgnoredWhileThereIsFruitToShareOnTheTree) {
  StyleDriver child({.question = "Share.|How many?", .question_type = "dm", .a = "5", .b = "20", .c = "4|5"});
  child.Drag("fruit0", "basket0/mouth");
  child.Wait(2);
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
}
