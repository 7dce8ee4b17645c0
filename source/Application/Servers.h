#pragma once

#include "Application/Options.h"
#include "StandIns/Backend/Backend.h"

namespace Tarrowby {

// The backend that the game talks to as long as this object exists: the built-in one, unless --backend names another.
// If the built-in one can't start, that is reported and the game plays offline.
class Servers {
public:
    static std::filesystem::path SeedFolder();
    static std::filesystem::path UsualDatabaseFile(const Options &options);

    // If time is stepped (see SteppedTime), the built-in backend goes by it, too.
    Servers(const Options &options, const std::filesystem::path &databaseFile);

    // Null if there is another backend, or if the built-in one could not start.
    StandIns::Backend *BuiltIn() { return builtIn ? &*builtIn : nullptr; }

private:
    std::optional<StandIns::Backend> builtIn;
    std::optional<ServerRoot> other;
};

// Returns a folder that is never wiped while the program runs. The workbench wipes the data of the players who try out
// levels.
std::filesystem::path SafeFolder(const Options &options);

// Chooses the folder of the saved files. Every host but the built-in backend's has its own, since the game's store
// wipes itself when the host changes.
void UseDataFolder(const Options &options);

// Runs the built-in backend alone, until the process is told to end.
void Serve(const Options &options);

}
