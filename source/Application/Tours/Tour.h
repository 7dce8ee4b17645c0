#pragma once

#include "Application/Options.h"
#include "Application/Servers.h"
#include "Application/Startup.h"
#include "Application/Tours/TourFolder.h"
#include "Application/Tours/TourLog.h"
#include "Application/Tours/TourScript.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Sound/AudioOutput.h"
#include "Hostside/Window/Window.h"

#include <functional>
#include <map>

namespace Tarrowby {

class OtherDeviceVisits;
class UntoldPrizes;

// Plays a script in the real program, with a clock and a data folder of its own. The script's steps use this class to
// start and end the game, and to play its frames.
class Tour {
public:
    // How long a step waits by default.
    static constexpr TimeSpan patience = TimeSpan::FromTicks(30 * TimeSpan::TicksPerSecond);

    Tour(const Options &options, TourScript script);
    ~Tour();

    // Plays the whole tour. If it fails, prints where and why, and returns false.
    bool Play();

    // --- Starting and ending the game ---

    bool IsRunning() const { return isRunning; }
    // How often the game has been started.
    int32_t Starts() const;
    // Starts the game, or a demo in its place. No frame is played yet.
    void Start(const std::string &demo = {}) {
        Start([&] { LoadFirstScene(demo); });
    }
    // Starts the designers' workbench, in a window of a desktop's size unless the tour has already chosen a wide one.
    void StartEditor();
    // Ends the game as when its window is closed.
    void Close();
    // Simulates a crash: the game ends with the current step, and whatever it saves after this call is undone.
    void Kill();

    // --- Copies of the process, which try things out without affecting the tour ---

    bool TriesEveryButton() const { return options.triesEveryButton && !isCopy; }
    // Called just after the fork: from now on the copy has files, servers and threads of its own.
    void LiveOnAsCopy();
    // The file and line of the current step.
    const std::string &Origin() const { return script.lines[nextLine - 1].origin; }

    // Keeps a moment to which the tour can return any number of times: the game then starts anew from what lay on the
    // disk, as after a kill.
    void KeepMoment(const std::string &name);
    void ReturnTo(const std::string &moment, TimeSpan later = {});

    // Lets `play` run the game on another device while it is closed here. The tour notices only that time has passed.
    void PlayAside(const std::function<void()> &play);

    // --- Time ---

    void Frame(TimeSpan length = SteppedTime::usualFrame);
    // Plays frames for this time. To save work, each frame after the first ten seconds lasts a quarter of a second.
    void Wait(TimeSpan span, const std::function<void()> &afterEachFrame = {});
    // Plays frames until `check` has no more objection. When the time is up, its last objection becomes the failure.
    void WaitUntil(const std::function<Objection()> &check, TimeSpan limit = patience);
    SteppedTime &Time() { return time; }
    // Waits until the backend has answered. Called before steps that the tour does at once: a player is slower, and
    // would have the answers by then.
    void LetAnswersCome();

    // --- The screen ---

    Vector2Int WindowSize() const { return windowSize; }
    void Resize(const Vector2Int &size);
    // Takes a picture of the next frame, if pictures are kept.
    void TakePicture(const std::string &name);

    // --- The backend ---

    // The built-in backend. It exists from its first use on, whether the game runs or not.
    StandIns::Backend &Backend();

    // --- The tour's own state ---

    TourFolder &Folder() { return folder; }
    TourLog &Log() { return log; }
    // Whether the tour plays the game with all features, as players do. Then the tour also checks more, such as whether
    // texts are covered.
    bool SwitchesNothingOff() const { return Memory("player").Has("hasAll"); }
    // The seed of all boards and of all other random numbers.
    int32_t Seed() const { return seed; }
    void SetSeed(int32_t newSeed) { seed = newSeed; }
    // Data that steps keep from one start of the game to the next, in a dictionary for each topic.
    Dictionary Memory(std::string_view topic) const;
    // Expects the next step to fail, with this part in its message.
    void ExpectFailure(std::string part) { expectedFailure = std::move(part); }

private:
    struct Moment {
        DateTime time;
        Dictionary memory;
        Vector2Int windowSize;
        int32_t seed = 0;
    };

    bool PlayScript();
    void Start(const std::function<void()> &loadFirstScene);
    void PlayStep(const TourVocabulary::Reading<TourStep> &step);
    void Report(const std::string &origin, const std::string &problem);
    void Bury();
    TimeSpan DelayOfAnswers() const;
    void StartServers();
    void LeaveBackend();
    void CheckBackendKnowsAll();
    void OpenWindow();
    void Draw(const std::filesystem::path &file);
    void EndGame();

    const Options options;
    const TourScript script;
    TourFolder folder;
    const Dictionary memory;
    TourLog log{Memory("errors")};
    // The time of the tour, which begins on a Monday.
    SteppedTime time{DateTime(2025, 3, 3, 12, 0)};
    std::unique_ptr<Servers> servers;

    // Null without --check-prizes.
    const std::unique_ptr<UntoldPrizes> untoldPrizes;
    // Null without --other-device.
    const std::unique_ptr<OtherDeviceVisits> otherDevice;

    size_t nextLine = 0;
    int32_t seed;
    Vector2Int windowSize;
    std::optional<std::string> expectedFailure;
    std::map<std::string, Moment> moments;
    bool isRunning = false;
    bool isKilled = false;
    bool isCopy = false;
    // Opened when somebody watches or a picture is taken.
    std::optional<Window> window;
    std::optional<AudioOutput> speakers;
};

}
