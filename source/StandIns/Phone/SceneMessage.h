#pragma once

#include <string>

namespace StandIns {

// How the native side calls the game: a method by its name, on whichever component of the named object has it. Without
// such a component nothing happens. An error in the method doesn't reach the caller.
struct SceneMessage {
    static void Send(const std::string &objectName, const std::string &method, const std::string &argument);
};

}
