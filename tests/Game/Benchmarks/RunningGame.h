#pragma once

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "Game/Accounts/RestoreProgressService.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"
#include "StandIns/Phone/OwnersAge.h"

#include <ctime>
#include <filesystem>

namespace Tarrowby {

// The processor's time that the main thread has taken.
inline double ThreadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

inline void PlayFrames(int count) {
    for (int frame = 0; frame < count; ++frame)
        FrameLoop::Current().Step(TimeSpan::FromTicks(166'667));
}

// Launches the game, and plays this many frames, by default up to the title. No question to a new player interrupts it.
inline void StartGame(int frames = 90) {
    StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
    Norvex::RootProjectContext::OnAppInitialized().Add(
        [] { Norvex::ServiceRef<RestoreProgressService>()->PassOver(); });
    Stage::Current().SetSceneOrder({"Start"});
    Stage::Current().LoadScene(0);
    PlayFrames(frames);
}

// The whole game, with a data folder of its own.
class RunningGame {
public:
    explicit RunningGame(int frames = 90) {
        Folders::SetRoot(data);
        StartGame(frames);
    }
    ~RunningGame() {
        Stage::Current().Quit();
        ResetProcessState();
        std::filesystem::remove_all(data);
    }

private:
    const std::filesystem::path data = std::filesystem::temp_directory_path() / "GameBenchmarks";
};

}
