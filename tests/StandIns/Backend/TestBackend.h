#pragma once

#include "StandIns/Backend/Backend.h"
#include "StandIns/Backend/Protocol/Players.h"

// A running backend for the tests of any module. It keeps its data in memory, runs on stepped time, and is the
// ServerRoot as long as it exists. Make it after the test's clock and before whatever reads an address, for example as
// a member of a StageTest. The answer to a request comes with the next frame.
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
