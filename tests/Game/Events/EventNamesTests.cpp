/*
 * Checks that the flow events can be found and created by name, and that a reset gives an event
 * its initial values back. The first test reads the headers themselves, so a newly declared event
 * is covered without being listed here.
 */
#include "Game/Events/LiveEvents.h"

#include "Foundation/Types.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

namespace Tarrowby {

namespace {

TEST(EventNamesTest, ContentCanSendEveryEventOfTheFlowByItsName) {
    const std::regex declaration(R"(struct (\w+) : FlowEvent<.*)");
    int count = 0;
    // The path is relative, so the test has to run from the directory that contains "source".
    for (const auto &header : std::filesystem::directory_iterator("source/Game/Events")) {
        std::ifstream file(header.path());
        std::smatch name;
        for (std::string line; std::getline(file, line);) {
            if (!line.starts_with("struct") || !std::regex_match(line, name, declaration))
                continue;
            const Type *type = Type::Find("Tarrowby." + name.str(1));
            type = type ? type : Type::Find("Tarrowby.Events." + name.str(1));
            ASSERT_TRUE(type) << name.str(1) << " is missing in the source file beside " << header.path();
            EXPECT_TRUE(type->Create<Norvex::IGameEvent>()) << name.str(1);
            ++count;
        }
    }
    // Guards against a pattern that no longer fits any declaration, with which the loop would pass
    // without checking anything.
    EXPECT_GT(count, 0);
}

TEST(EventNamesTest, AResetReachesTheFieldsOfTheBaseAndOfTheExtension) {
    TournamentStatusEvent event;
    event.PVPEventId = "race";
    event.TournamentStatus = "demotion";
    event.CurPosition = 3;
    static_cast<Norvex::IGameEvent &>(event).Reset();
    EXPECT_EQ(event.PVPEventId, "");
    // A reset restores the field's own default, which is not an empty text here.
    EXPECT_EQ(event.TournamentStatus, "encourage");
    EXPECT_EQ(event.CurPosition, 0);
}

}

}
