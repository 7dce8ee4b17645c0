/*
 * Pins the single text form that a JSON tree is written in, then holds the project's JSON content
 * to it. The first test sends one tree through ToContentText from two different texts and also
 * writes values built in code. The second parses each JSON file under two folders and compares it
 * with its own rewriting, so the tests must run where those relative paths exist.
 */
#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"

#include <gtest/gtest.h>

namespace {

TEST(ContentText, EachTreeHasOneText) {
    // 9007199254740993 is 2^53 + 1, which a double can't hold, so whole numbers must not pass
    // through one. Since é takes two bytes in UTF-8, a line width counted in bytes would break the
    // lines elsewhere.
    const std::string text = R"({
    "type": "Board",
    "empty": [{}, [], null],
    "numbers": [5, -2, 0, 0.1, 0.8846153846153846, 0.00001, 1e-07, 1e+20, 9007199254740993],
    "120 characters": ["ééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééé", "\"\n\u2028"],
    "one more with its comma": {
        "a": ["éééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééééé"]
    },
    "boardModel": {
        "layers": [
            [],
            [
                "..",
                "xx"
            ],
            ["one row"]
        ],
        "tileRows": ["vv"]
    },
    "layers": [{ "name": "Milk" }, { "name": "Honey" }]
}
)";
    EXPECT_EQ(ToContentText(Json::Parse(text)), text);
    // Another writer lays the tree out first, so the result may depend only on the tree, not on
    // the text it came from.
    const std::string other = Json::Stringify(Json::Parse(text), true);
    EXPECT_EQ(ToContentText(Json::Parse(other)), text);
    // The sign of -0.0 is dropped, and 0.1f keeps its short float form instead of the longer
    // digits it has as a double.
    EXPECT_EQ(ToContentText(List{5.0, -2.0f, -0.0, 0.1f}), "[5, -2, 0, 0.1]\n");
    // A boxed object and infinity have no form in JSON.
    for (const Value &noContent : List{Value::Box(std::make_shared<int>()), HUGE_VAL})
        EXPECT_THROW(ToContentText(noContent), ArgumentError);
}

TEST(ContentText, AllContentIsInThisForm) {
    std::string wrong;
    for (const char *folder : {"content", "tests/tours/content"}) {
        for (const std::filesystem::path &file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.extension() != ".json")
                continue;
            const std::string text = ReadFile(file);
            if (ToContentText(Json::Parse(text)) != text)
                wrong += " " + file.string();
        }
    }
    // The names are gathered first, so that one run reports all files that need formatting.
    EXPECT_TRUE(wrong.empty()) << "This brings them into the form of content:\n./play --format" << wrong;
}

}
