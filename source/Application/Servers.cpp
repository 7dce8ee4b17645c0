#include "Application/Servers.h"

#include "Application/ContentCheck/ContentCheck.h"
#include "Application/Startup.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Uri.h"
#include "Game/EventKit/EventModels.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/SteppedTime.h"
#include "StandIns/Backend/Rankings/Leaderboards.h"

#include <csignal>
#include <cstdio>
#include <fstream>

namespace Tarrowby {

std::filesystem::path Servers::SeedFolder() { return Folders::Content() / "backend"; }

// Returns a function that finds mistakes in an event's settings. Loads the event models at once, so that the backend's
// threads only read them.
static StandIns::Frame::SettingsCheck CheckOfEventSettings() {
    return [models = std::make_shared<const EventModels>()](std::string_view model, const Dictionary &settings) {
        return models->FindSlips(model, settings);
    };
}

// Writes the administrator's token into a file for the testers' page about leaderboards, since only the administrator
// may make up players.
static void LeaveLeaderboardsToken(StandIns::Backend &backend, const std::filesystem::path &folder) {
    const std::filesystem::path file = folder / "leaderboards-administrator.txt";
    std::ofstream(file, std::ios::app);
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    std::ofstream(file) << backend.Steer<StandIns::Leaderboards>()->AdminAuthorization() << "\n";
}

Servers::Servers(const Options &options, const std::filesystem::path &databaseFile) {
    if (!options.backend.empty()) {
        other.emplace(options.backend);
        return;
    }
    try {
        builtIn.emplace(StandIns::BackendSettings{.seedFolder = SeedFolder(),
                                                  .databaseFile = databaseFile,
                                                  .isStepped = SteppedTime::IsOn(),
                                                  .randomSeed = options.seed,
                                                  .settingsCheck = CheckOfEventSettings()});
        // Offline, the backend isn't started but still keeps its port, since the address with this port is the key of
        // cached answers.
        if (!options.isOffline)
            builtIn->Start();
        if (options.isDebugging)
            LeaveLeaderboardsToken(*builtIn, databaseFile.parent_path());
    } catch (const std::exception &error) {
        builtIn.reset();
        if (!options.isOffline)
            Console::ContentError(Format("The backend can't start, so the game plays offline. {0}: {1}",
                                         databaseFile.string(), error.what()));
    }
}

std::filesystem::path SafeFolder(const Options &options) {
    return options.wantsEditor ? Folders::PersistentData().parent_path() : Folders::PersistentData();
}

std::filesystem::path Servers::UsualDatabaseFile(const Options &options) {
    return SafeFolder(options) / "backend" / "backend.sqlite";
}

void UseDataFolder(const Options &options) {
    try {
        if (!options.data.empty())
            Folders::SetRoot(options.data);
        else if (options.wantsEditor)
            Folders::SetRoot(Folders::PersistentData().parent_path() / "tarrowby-editor");
        if (const Uri other = Uri::TryParse(options.backend).value_or(Uri()); other && other.Host() != "127.0.0.1")
            Folders::SetRoot(Folders::PersistentData() / "hosts" / ("at-" + Uri::EscapeDataString(other.Host())));
        Folders::PersistentData();
    } catch (const FileError &error) {
        throw StartError(Format("{0}; --data FOLDER says where to keep saved files", error.Message()));
    }
}

void Serve(const Options &options) {
    UseDataFolder(options);
    // Blocks the signals that end the program before any thread begins, so that only sigwait() gets them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        StandIns::Backend backend({.seedFolder = Servers::SeedFolder(),
                                   .databaseFile = Servers::UsualDatabaseFile(options),
                                   .port = options.serve,
                                   .settingsCheck = CheckOfEventSettings()});
        CheckChangedContent();
        backend.Start();
        std::printf("The backend listens at %s\n", backend.Address().c_str());
        std::fflush(stdout);
        int received = 0;
        sigwait(&ends, &received);
    } catch (const std::exception &error) {
        throw StartError(std::string("The backend can't start. ") + error.what());
    }
}

}
