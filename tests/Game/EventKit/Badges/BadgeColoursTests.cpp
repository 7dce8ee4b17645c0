#include "Foundation/Files.h"
#include "Foundation/Text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

namespace {

// Players recognise an event by the colour of its badge, so the colour has to be the same on the map and in levels.
TEST(BadgeColoursTest, AnEventsBadgeHasOneColourWhereverItIsShown) {
    constexpr std::string_view opening = R"("disc": ")";
    for (const auto &event : std::filesystem::directory_iterator("content/events")) {
        std::set<std::string> discs;
        for (const char *badge : {"Badge.json", "OnWin.json", "ProgressBadge.json", "LossAversion.json"}) {
            if (!std::filesystem::exists(event.path() / badge))
                continue;
            const std::string text = ReadFile(event.path() / badge);
            for (size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at)) {
                at += opening.size();
                discs.insert(text.substr(at, text.find('"', at) - at));
            }
        }
        EXPECT_LE(discs.size(), 1u) << event.path() << " has " << Join(", ", discs);
    }
}

}
