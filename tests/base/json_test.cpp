/*
 * Checks that compact JSON comes out of parsing and writing byte for byte, and that anything but
 * one complete value is refused.
 */
#include "base/failure.h"
#include "base/json.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

TEST(Json, KeepsOrderRealsAndEveryCharacter)
{
    // 10.0 must not turn into 10, and the largest 64-bit integer needs more digits than a double
    // can hold.
    for (const char *text : {R"({"z":1,"a":10.0,"m":[true,false,null,-0.5],"s":"ل\"\\\n"})", R"({})", R"([])", R"([[],{"a":{}}])", R"("")",
                             R"(9223372036854775807)", R"(1e+21)", R"("\u0001")"}) {
        EXPECT_EQ(Json::parse(text).toText(), QByteArray(text));
    }
    EXPECT_EQ(Json::parse(R"({"a":[1,{"b":[]}]})").toText(2), "{\n  \"a\": [\n    1,\n    {\n      \"b\": []\n    }\n  ]\n}");
    // Two escapes form a surrogate pair, which is written as one character.
    EXPECT_EQ(Json::parse(R"("\ud83d\ude00")").toText(), QByteArray("\"😀\""));
}

TEST(Json, RefusesWhatIsNotOneCompleteValue)
{
    for (const QByteArray text : {"", " ", "{", "{\"a\"}", "[1,]", "[1", "{\"a\":1,}", "tru", "01", "1.", "\"a", "\"\\x\"", "\"\\u12\"",
                                  "{} x", "\"\xFF\"", "\"a\nb\""})
        EXPECT_THROW(Json::parse(text), Failure) << text.toStdString();
    // Deep nesting has to end in a Failure, not in an exhausted stack.
    EXPECT_THROW(Json::parse(QByteArray("[").repeated(100'000)), Failure);
}
