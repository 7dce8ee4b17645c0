#pragma once

#include "StandIns/Backend/Backend.h"
#include "StandIns/Backend/Protocol/Players.h"

// A running backend for the tests of any module, with its data in memory. While it exists, the game sends its requests
// there, and gets the answers in the next stepped frame. Make it after the test's clock and before whatever reads the
// servers' address, for example as a member of a StageTest.
class TestBackend : public StandIns::Backend {
public:
    // The backend starts without content, unless a seedFolder such as "content/backend" is given.
    explicit TestBackend(const std::filesystem::path &seedFolder = {},
                         StandIns::Frame::SettingsCheck settingsCheck = {})
        : Backend({.seedFolder = seedFolder, .isStepped = true, .settingsCheck = std::move(settingsCheck)}) {
        Start();
    }

    // The client id of the player who came last.
    std::string Player() { return Steer<StandIns::Players>()->Newest(); }
    // The JSON bodies of the requests that have this text in their path.
    std::vector<Dictionary> Bodies(std::string_view pathPart) const {
        std::vector<Dictionary> bodies;
        for (const StandIns::Request &request : Requests(pathPart))
            bodies.push_back(request.JsonBody());
        return bodies;
    }
};
