/*
 * Checks plain value helpers against fixed answers: conversions between angles and rotations,
 * numbers and text, and the ends of random ranges. The tests share no state and need no scene or
 * passing time. Tables of inputs carry the edge cases, so a change to a rule shows up as a changed
 * row.
 */
#include "engine/math.h"
#include "engine/random.h"
#include "engine/text.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Angles, ReadBackAsTheyWentIn) {
    const Vec3 cases[] = {{0, 0, 0}, {0, 90, 0}, {0, 180, 0}, {0, 359, 0}, {0, 270, 180}, {348, 90, 270},
        {0.57f, 70.38f, 303.59f}, {30, 200, 5}};
    for (Vec3 angles : cases) {
        Vec3 read = ToAngles(FromAngles(angles));
        for (int axis = 0; axis < 3; axis++) {
            // Compares by the shortest turn, because 359.9999 read back for 0 is right although
            // the plain difference is almost 360.
            EXPECT_NEAR(DeltaAngle(angles[axis], read[axis]), 0, 0.001f)
                << angles.x << " " << angles.y << " " << angles.z;
            EXPECT_TRUE(read[axis] >= 0 && read[axis] < 360);
        }
    }
    for (int yaw = 0; yaw < 360; yaw++) {
        Vec3 read = ToAngles(FromAngles(0, static_cast<float>(yaw), 0));
        EXPECT_TRUE(read.x == 0 && read.z == 0 && std::abs(read.y - static_cast<float>(yaw)) < 0.001f) << yaw;
    }
    // At a pitch of 90 yaw and roll turn about the same axis, so many angle triples mean one
    // rotation. Hence rotations are compared here, not angles.
    EXPECT_TRUE(Nearly(FromAngles(90, 40, 10), FromAngles(ToAngles(FromAngles(90, 40, 10)))));
}

TEST(Angles, TurnTheRightWay) {
    EXPECT_TRUE(Nearly(FromAngles(0, 90, 0) * Forward, Right));
    EXPECT_TRUE(Nearly(FromAngles(90, 0, 0) * Forward, -Up));
    EXPECT_TRUE(Nearly(LookRotation(Right) * Forward, Right));
    EXPECT_TRUE(Nearly(LookRotation(-Up) * Forward, -Up));
    // Opposite directions have no single axis between them, so one must be chosen without dividing
    // by zero.
    EXPECT_TRUE(Nearly(FromToRotation(Forward, -Forward) * Forward, -Forward));
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    // Halfway along the 20 degrees from 350 is 360, which is not wrapped back to 0.
    EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(SignedAngle(Forward, Right, Up), 90);
    EXPECT_NEAR(Angle(RotateTowards(FromAngles(0, 0, 0), FromAngles(0, 90, 0), 30), NoRotation), 30, 0.001f);
    EXPECT_TRUE(Nearly(RotateTowards(Forward * 2.0f, -Forward, 90) * Forward, Zero));
    EXPECT_EQ(Normalized(Vec3(0)), Zero);
}

TEST(Text, NumbersHaveAPointAndAreRoundedAsAReaderExpects) {
    struct Case {
        double value;
        int decimals;
        const char *text;
    };
    // Halves go away from zero, by the digits as written: 2.675 is stored slightly below its half
    // yet gives 2.68. Trailing zeros and the sign of a rounded zero are dropped.
    const Case cases[] = {{0.5, 0, "1"}, {2.5, 0, "3"}, {-0.5, 0, "-1"}, {-0.04, 1, "0"}, {2.675, 2, "2.68"},
        {1.005, 2, "1.01"}, {9.999, 2, "10"}, {0.0625, 2, "0.06"}, {0.05, 1, "0.1"}, {123456789, 2, "123456789"},
        {1e15, 0, "1000000000000000"}, {0, 2, "0"}, {12.5, 2, "12.5"}, {0.004, 2, "0"}};
    for (const Case &one : cases)
        EXPECT_EQ(ToText(one.value, one.decimals), one.text);
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToFloat(" 2.5 "), 2.5f);
    EXPECT_EQ(ToInt("12"), 12);
    for (const char *none : {"", " ", "1,5", "x", "1x", "99999999999", "+-1"})
        EXPECT_EQ(ToInt(none, -7), -7) << none;
    for (const char *none : {"", "nan", "inf", "1e99", "0x10"})
        EXPECT_EQ(ToFloat(none, -7), -7) << none;
}

TEST(Text, LimitsCountUtf16UnitsAndKeepCharactersWhole) {
    EXPECT_EQ(Utf16Length("añ\U0001F600"), 4);
    // The emoji takes two units, so a limit of 3 falls inside it and it goes entirely.
    EXPECT_EQ(CutToUtf16Length("añ\U0001F600b", 3), "añ");
    EXPECT_EQ(CutToUtf16Length("añ\U0001F600b", 4), "añ\U0001F600");
    EXPECT_EQ(ToUtf8(ToUtf16("añ\U0001F600")), "añ\U0001F600");
    EXPECT_EQ(ToUtf8(ToUtf32("añ\U0001F600")), "añ\U0001F600");
    EXPECT_EQ(ToUpper("straße é"), "STRASSE É");
    EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Fill("{1} of {0}, {2} {x}", {"ten", "one"}), "one of ten, {2} {x}");
    EXPECT_EQ(Trim("\u00a0 a b \n"), "a b");
}

TEST(Random, KeepsItsEnds) {
    Random random(1);
    std::set<int> inclusive, below;
    for (int i = 0; i < 1000; i++) {
        inclusive.insert(random.Inclusive(-1, 2));
        below.insert(random.Below(2, 5));
        float real = random.Real(-3, 4);
        EXPECT_TRUE(real >= -3 && real <= 4);
    }
    EXPECT_EQ(inclusive, (std::set{-1, 0, 1, 2}));
    EXPECT_EQ(below, (std::set{2, 3, 4}));
    EXPECT_EQ(random.Below(5, 5), 5);
    // This range holds 2^32 values, more than an int can count.
    EXPECT_NO_THROW(random.Inclusive(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}
