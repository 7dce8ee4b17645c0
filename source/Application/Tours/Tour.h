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

// Plays a script in the real program, on a clock and with a data folder of its own. This is what its steps work with:
// they start and end the game, and play its frames.
class Tour {
public:
    // How long a step waits unless it is told otherwise.
    static constexpr TimeSpan patience = TimeSpan::FromTicks(30 * TimeSpan::TicksPerSecond);

    Tour(const Options &options, TourScript script);
    ~Tour();

    // False, after saying where and why, when it fails.
    bool Play();

    // --- The game's life ---

    bool IsRunning() const { return isRunning; }
    // How often the game has been started.
    int32_t Starts() const;
    // The game, or a demo in its place. No frame is played yet.
    void Start(const std::string &demo = {}) {
        Start([&] { LoadFirstScene(demo); });
    }
    // The designers' workbench, on a desk's screen unless the tour has made the window a wide one.
    void StartEditor();
    // As when its window is closed.
    void Close();
    // Ends the game on the spot: of what it still does until the next step, nothing stays. Also while it plays a frame.
    void Kill();

    // --- Copies of the process, where something is tried that the tour must not notice ---

    bool TriesEveryButton() const { return options.triesEveryButton && !isCopy; }
    // Just after the fork: from now on with files, servers and threads of its own.
    void LiveOnAsCopy();
    // Where the present step stands.
    const std::string &Origin() const { return script.lines[nextLine - 1].origin; }

    // What it can return to, any number of times: the game starts anew from what lay on the disk, as after a kill.
    void KeepMoment(const std::string &name);
    void ReturnTo(const std::string &moment, TimeSpan later = {});

    // While the game is closed. The tour notices nothing of it, but that time has passed.
    void PlayAside(const std::function<void()> &play);

    // --- Time ---

    void Frame(TimeSpan length = SteppedTime::usualFrame);
    // Waits play longer frames than usual, which cost less: after ten seconds even a quarter of a second each.
    void Wait(TimeSpan span, const std::function<void()> &afterEachFrame = {});
    // Plays frames as long as there is an objection. When the time is up, that is the failure.
    void WaitUntil(const std::function<Objection()> &check, TimeSpan limit = patience);
    SteppedTime &Time() { return time; }
    // Before what would take a player longer: what he has done until then is answered.
    void LetAnswersCome();

    // --- The screen ---

    Vector2Int WindowSize() const { return windowSize; }
    void Resize(const Vector2Int &size);
    // Of the next frame. It is drawn only if pictures are kept.
    void TakePicture(const std::string &name);

    // --- The backend ---

    // The built-in one. It is there from its first use on, whether the game runs or not.
    StandIns::Backend &Backend();

    // --- The tour's own ---

    TourFolder &Folder() { return folder; }
    TourLog &Log() { return log; }
    // It plays the game as a player has it, and is stricter then.
    bool SwitchesNothingOff() const { return Memory("player").Has("hasAll"); }
    // Of all boards and all chance.
    int32_t Seed() const { return seed; }
    void SetSeed(int32_t newSeed) { seed = newSeed; }
    // What steps remember from one start of the game to the next: plain data, for each topic under a name of its own.
    Dictionary Memory(std::string_view topic) const;
    // The next step must fail, with this in its message.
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
    void CheckBackendKnowsAll();
    void OpenWindow();
    void Draw(const std::filesystem::path &file);
    void EndGame();

    const Options options;
    const TourScript script;
    TourFolder folder;
    const Dictionary memory;
    TourLog log{Memory("errors")};
    // A Monday.
    SteppedTime time{DateTime(2025, 3, 3, 12, 0)};
    std::unique_ptr<Servers> servers;

    // Only where they are looked for.
    const std::unique_ptr<UntoldPrizes> untoldPrizes;
    // Only where there is one.
    const std::unique_ptr<OtherDeviceVisits> otherDevice;

    size_t nextLine = 0;
    int32_t seed;
    Vector2Int windowSize;
    std::optional<std::string> expectedFailure;
    std::map<std::string, Moment> moments;
    bool isRunning = false;
    bool isKilled = false;
    bool isCopy = false;
    // There is none until somebody looks.
    std::optional<Window> window;
    std::optional<AudioOutput> speakers;
};

}
