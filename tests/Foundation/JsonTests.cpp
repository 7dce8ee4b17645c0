#include "Foundation/Json.h"

#include "Foundation/Describe.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

enum class Metal { Gold = 3 };
DESCRIBED_ENUM(Metal, "Tests.Metal", {"Gold", Metal::Gold})

std::string Rewritten(std::string_view text) { return Json::Stringify(Json::Parse(text)); }

TEST(Json, KeepsTextsAsTheyAre) {
    for (const std::string text : {
             R"({"a":1,"b":[true,null,"x"],"c":{"d":[[],{}]},"":false})",
             R"([0,-1,9223372036854775807,-9223372036854775808])",
             R"([0.5,-1.5E-07,1E+20,100.0])",
             R"("quote \" backslash \\ \b\t\n\f\r\u0000\u001f slash / 'é' 漢字 😀 \u0085\u2028\u2029")",
             R"("a text that is too long to stand in place, with \"escapes\" in it")",
             R"("2024-01-02T03:04:05Z")",
         })
        EXPECT_EQ(Rewritten(text), text);

    EXPECT_EQ(Rewritten(" [ 1 ,\t1.0 , 1e3,\r\n\"\\u00e9\\/\" ] "), R"([1,1.0,1000.0,"é/"])");
    EXPECT_TRUE(Json::Parse("7").Is<int64_t>());
    EXPECT_EQ(Rewritten(R"({"a":1,"\u0061 b":2,"a b":3,"c":4})"), R"({"a":1,"a b":3,"c":4})");
}

TEST(Json, WritesMembersInTheOrderOfTheirSlots) {
    const Dictionary dictionary = Json::Parse(R"({"a":1,"b":2,"c":3,"d":4})").AsDictionary();
    dictionary.Remove("b");
    dictionary.Remove("c");
    dictionary.Set("x", 9);
    dictionary.Set("y", 8);
    EXPECT_EQ(Json::Stringify(dictionary), R"({"a":1,"y":8,"x":9,"d":4})");
}

TEST(Json, WritesNumbersOfEveryKind) {
    EXPECT_EQ(Json::Stringify(List{5.0, 1.0 / 3, 0.1 + 0.2, 1e15, 123456789012345680.0, 1e-5, 1e14, 0x1p53}),
              "[5.0,0.33333333333333331,0.30000000000000004,1E+15,1.2345678901234568E+17,1E-05,100000000000000.0,"
              "9007199254740992.0]");
    EXPECT_EQ(Json::Stringify(List{1e-4, 0.00012345678901234567, 5e-324, 1.7976931348623157e308, -0.1, 0.0}),
              "[0.0001,0.00012345678901234567,4.94065645841247E-324,1.7976931348623157E+308,-0.1,0.0]");
    EXPECT_EQ(Json::Stringify(List{5.0f, 0.1f, 1.0f / 3, 1e7f, 16777216.0f}), "[5.0,0.1,0.333333343,1E+07,16777216.0]");
    EXPECT_EQ(Json::Stringify(List{std::nan(""), HUGE_VAL, -HUGE_VAL}), R"(["NaN","Infinity","-Infinity"])");
    EXPECT_EQ(Json::Stringify(List{uint8_t(200), int8_t(-5), uint64_t(-1)}), "[200,-5,18446744073709551615]");
}

TEST(Json, EqualTreesHaveOneSortedText) {
    EXPECT_EQ(Json::Stringify(Json::WithSortedKeys(Json::Parse(R"({"b":1,"B":2,"a_b":3,"aB":4,"ab":5,"a1":6})"))),
              R"({"a_b":3,"a1":6,"ab":5,"aB":4,"b":1,"B":2})");
    const Value tree = Json::Parse(R"([{"b":{"d":1,"c":[{"f":1,"e":2}]},"a":2},3])");
    EXPECT_EQ(Json::Stringify(Json::WithSortedKeys(tree)), R"([{"a":2,"b":{"c":[{"e":2,"f":1}],"d":1}},3])");
    EXPECT_EQ(Json::Stringify(tree), R"([{"b":{"d":1,"c":[{"f":1,"e":2}]},"a":2},3])");
}

TEST(Json, IndentsByTwoBlanks) {
    EXPECT_EQ(Json::Stringify(Json::Parse(R"({"k":[],"l":[1,{"m":{}}]})"), true), R"({
  "k": [],
  "l": [
    1,
    {
      "m": {}
    }
  ]
})");
}

TEST(Json, ReportsForeignValuesAndGoesOn) {
    static int reported;
    reported = 0;
    const List list{Metal::Gold, Value::Box(std::make_shared<Metal>()), 1};
    const std::string text = Json::Stringify(list, false, [](const Value &) { ++reported; });
    EXPECT_TRUE(text.starts_with(R"(["???Tests.Metal???","???)") && text.ends_with(R"(???",1])")) << text;
    EXPECT_EQ(reported, 2);
}

TEST(Json, SaysWhatIsWrongAndWhere) {
    struct Case {
        std::string_view text;
        std::string_view message;
        int line;
        int column;
    };
    const Case cases[] = {
        {"", "Unexpected EOS", 1, 1},
        {" \n ", "Unexpected EOS", 2, 2},
        {R"({"a":)", "Unexpected EOS", 1, 6},
        {"[1,\n 2,,]", "Expected a value at line 2, column 4", 2, 4},
        {"[1,]", "Expected a value at line 1, column 4", 1, 4},
        {"[1 2]", "Expected a comma or the end of the array at line 1, column 4", 1, 4},
        {R"({"é":1 "b":2})", "Expected a comma or the end of the object at line 1, column 8", 1, 8},
        {"{a:1}", "Expected a name in double quotes at line 1, column 2", 1, 2},
        {R"({"a" 1})", "Expected a colon behind the name at line 1, column 6", 1, 6},
        {"[nul]", "Expected a value at line 1, column 2", 1, 2},
        {"[1] 2", "Unexpected text behind the end at line 1, column 5", 1, 5},
        {"9223372036854775808", "The integer needs more than 64 bits at line 1, column 1", 1, 1},
        {"1e999", "The number is too large at line 1, column 1", 1, 1},
        {"-01", "Malformed number at line 1, column 1", 1, 1},
        {"[1.]", "Malformed number at line 1, column 2", 1, 2},
        {"\"ab", "The string has no end at line 1, column 1", 1, 1},
        {"\"a\tb\"", "Control character in a string at line 1, column 3", 1, 3},
        {"[\"a,\n\"b\"]", "The string has no closing quote on its line at line 1, column 2", 1, 2},
        {R"("\x")", "Unknown escape in a string at line 1, column 2", 1, 2},
        {R"("\u12g4")", "Expected four hexadecimal digits at line 1, column 2", 1, 2},
        {"[/* one */ 1]", "TokenType: Comment, ValueType: String, Value: ' one '", 1, 2},
        {"{// a\n\"a\":1}", "Expected PropertyName: TokenType: Comment, reader: line 1, column 2", 1, 2},
    };
    for (const auto &[text, message, line, column] : cases) {
        try {
            Json::Parse(text);
            ADD_FAILURE() << text;
        } catch (const JsonError &error) {
            EXPECT_EQ(error.Message(), message) << text;
            EXPECT_EQ(std::pair(error.Line(), error.Column()), std::pair(line, column)) << text;
        }
    }
}

TEST(Json, RepairsWhatIsNoCharacter) {
    EXPECT_EQ(Json::Parse(R"("\ud83d\ude00")"), "😀");
    EXPECT_EQ(Json::Parse(R"("\ud83d-\ude00-\ud83d\u0041")"), "\uFFFD-\uFFFD-\uFFFDA");
    EXPECT_EQ(Json::Parse("\"a\xff\xc3z\""), "a\uFFFD\uFFFDz");
}

TEST(Json, RefusesEndlessNesting) {
    for (const std::string opening : {"[", R"({"a":)"}) {
        std::string text;
        for (int level = 0; level < 1'000'000; ++level)
            text += opening;
        EXPECT_THROW(Json::Parse(text), JsonError);
    }
    Value tree;
    for (int level = 0; level < Json::MaxDepth; ++level)
        tree = List{tree};
    EXPECT_EQ(Json::Parse(Json::Stringify(tree)), tree);
    EXPECT_THROW(Json::Stringify(List{tree}), FormatError);
}

TEST(Json, FindsTheLineOfAValue) {
    const std::string_view text = R"({
  "name": "x", "fields": {
    "rewards": [0,
      {"coins": 1},
      2]
  }
})";
    EXPECT_EQ(Json::LineOf(text, {"fields"}), 2);
    EXPECT_EQ(Json::LineOf(text, {"fields", "rewards", "1", "coins"}), 4);
    EXPECT_EQ(Json::LineOf(text, {"fields", "rewards", "2"}), 5);
    EXPECT_EQ(Json::LineOf(text, {"fields", "rewards", "3"}), 3);
    EXPECT_EQ(Json::LineOf(text, {"missing", "x"}), 1);
    EXPECT_EQ(Json::LineOf(text, {"fields", "page", "rewards", "1"}), 4);
}

TEST(Json, ReadsRelaxedTexts) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"{a:1, b_2:'x', \"c\":2}", R"({"a":1, "b_2":"x", "c":2})"},
        {"{größe:1, a :2}", R"({"größe":1, a :2})"},
        {"'12::30'", R"("12:30")"},
        {"'12:30'", R"(""12":30")"},
        {"\"it's\"", R"("it"s")"},
        {"<colon>", ":"},
    };
    for (const auto &[relaxed, strict] : cases)
        EXPECT_EQ(Json::ToStrict(relaxed), strict);
}

TEST(Json, TakesOneValueAfterTheOther) {
    std::string_view text = R"({"a":1} [2] not read)";
    EXPECT_EQ(Json::Stringify(Json::TakeValue(text)), R"({"a":1})");
    EXPECT_EQ(Json::Stringify(Json::TakeValue(text)), "[2]");
    EXPECT_EQ(text, " not read");
}

}
