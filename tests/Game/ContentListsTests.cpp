/*
 * Reads the .json files below content, takes those containing "ListPart" as parts, and requires
 * the path of each to end with a slash, a gathered name and .json. Paths are relative, so the test
 * has to run in the directory that holds content.
 */
#include "Foundation/Files.h"
#include "Foundation/Text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

namespace {

// Fails if a file of a gathered list has a misspelt name, since it would be ignored silently.
TEST(ContentListsTest, EveryPartOfAListIsGathered) {
    constexpr std::string_view opening = R"("gather": ")";
    std::vector<std::string> parts;
    std::vector<std::string> endings;
    for (const auto &entry : std::filesystem::recursive_directory_iterator("content")) {
        if (entry.path().extension() != ".json")
            continue;
        const std::string text = ReadFile(entry.path());
        if (Contains(text, R"("ListPart")"))
            parts.push_back(entry.path().generic_string());
        for (size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at)) {
            // Moves past the opening to the first letter of the name, which also keeps the next
            // search from finding this match again.
            at += opening.size();
            endings.push_back("/" + text.substr(at, text.find('"', at) - at) + ".json");
        }
    }
    ASSERT_FALSE(parts.empty());
    for (const std::string &part : parts)
        EXPECT_TRUE(std::ranges::any_of(endings, [&](const std::string &ending) { return part.ends_with(ending); }))
            << "No list gathers " << part;
}

}
