#include "Application/Tours/Tour.h"

#include "Application/Tours/AutoPlayer.h"
#include "Application/Tours/EveryButton.h"
#include "Application/Tours/OtherDeviceVisits.h"
#include "Application/Tours/OwnWorld.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/UntoldPrizes.h"
#include "Foundation/Conversion.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"
#include "GameServices/util/TimersAfterFork.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Patience.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Web/WebLoop.h"
#include "Hostside/Window/Screen.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"

#include <cstdio>
#include <unistd.h>

namespace Tarrowby {

static int32_t CountIn(const Dictionary &counts, std::string_view key) {
    return counts.Has(key) ? Convert<int32_t>(counts[key]) : 0;
}

// Switches off features that only tours about them need. Some of them would open on the map by themselves.
static constexpr std::string_view quietConfig = R"(set config {
    "game.tutorialEnabled": false,
    "videoAdsV2.enabled": false,
    "coinFlip.enabled": false,
    "achievements.jars.isActive": false,
    "pets.available": {},
    "crm.enabled": false,
    "popupSequences": {"MapIdle": {"limitPerExecution": true, "enforcesLimitCount": true},
        "PreLevel": {"limitPerExecution": true}},
    "dailyReward.enabled": false,
    "dailySpinnerV2.enabled": false,
    "fomoBox.enabled": false,
    "miniGame.enabled": false,
    "offers.starterPackRequirements.postGamePopupSurfacingDelay": 4000000000,
    "offers.starterPackRequirements.desperateBuySurfacingDelay": 4000000000,
    "welcome.minimumLevel": 1000})";

Tour::Tour(const Options &options, TourScript script)
    : options(options), script(std::move(script)), folder(options.data),
      untoldPrizes(options.checksPrizes ? std::make_unique<UntoldPrizes>(*this) : nullptr),
      otherDevice(options.otherDevice.empty() ? nullptr
                                              : std::make_unique<OtherDeviceVisits>(*this, options.otherDevice)),
      seed(options.seed), windowSize(options.WindowSize()) {
    // Sets the same locale on every machine, so that tours don't depend on it.
    setenv("LC_ALL", "en_US.UTF-8", true);
}

Tour::~Tour() = default;

Dictionary Tour::Memory(std::string_view topic) const {
    if (!memory.Has(topic))
        memory.Set(topic, Dictionary());
    return memory[topic].AsDictionary();
}

// --- The script ---

bool Tour::Play() {
    const bool isFine = PlayScript() && (!untoldPrizes || untoldPrizes->Check());
    EndGame();
    LeaveBackend();
    if (isFine)
        remove_all(folder.Root());
    return isFine;
}

bool Tour::PlayScript() {
    std::string origin;
    try {
        log.Listen();
        PlayStep(TourVocabulary::ReadStep(quietConfig));
        while (nextLine < script.lines.size()) {
            const TourScript::Line &line = script.lines[nextLine++];
            origin = line.origin;
            if (options.isWatched)
                std::puts(Split(origin, '\n').front().c_str());
            if (line.step.phrase)
                PlayStep(line.step);
            else if (line.condition.phrase->check(*this, line.condition.arguments).empty())
                nextLine = line.next;
        }
        origin = Format("{0}: at its end", script.name);
        if (expectedFailure)
            throw TourFailure("No step follows \"the next step fails with\"");
        if (isRunning)
            Close();
        log.CheckNoneIsDue();
        EveryButton::RequireAnswers(*this);
    } catch (const TourFailure &failure) {
        Report(origin, failure.Message());
        return false;
    } catch (const StartError &error) {
        Report(origin, error.Message());
        return false;
    } catch (...) {
        Report(origin, Describe(std::current_exception()));
        return false;
    }
    return true;
}

// Thrown to leave the step in which the game was killed.
struct Killed {};

void Tour::PlayStep(const TourVocabulary::Reading<TourStep> &step) {
    const std::optional<std::string> expected = std::exchange(expectedFailure, {});
    try {
        step.phrase->play(*this, step.arguments);
        CheckBackendKnowsAll();
        log.CheckErrors();
        if (otherDevice)
            otherDevice->Look();
    } catch (const Killed &) {
    } catch (const TourFailure &failure) {
        if (expected && Contains(failure.Message(), *expected))
            return;
        throw;
    }
    if (isKilled)
        Bury();
    if (expected)
        throw TourFailure(Format("It should have failed with \"{0}\"", *expected));
}

void Tour::Report(const std::string &origin, const std::string &problem) {
    std::fprintf(stderr, "\n%s\n%s\n\n", origin.c_str(), problem.c_str());
    if (isRunning) {
        std::fputs(Sight::DescribeScreen().c_str(), stderr);
        const std::filesystem::path pictures =
            options.screenshots.empty() ? folder.Root().string() : options.screenshots;
        Guarded([&] {
            Draw(pictures / "failure.png");
            std::fprintf(stderr, "Picture: %s\n", (pictures / "failure.png").c_str());
        });
    }
    EndGame();
    std::fprintf(stderr, "Saved files: %s\n", folder.Data().c_str());
}

// --- Game start and end ---

int32_t Tour::Starts() const { return CountIn(Memory("tour"), "starts"); }

void Tour::Start(const std::function<void()> &loadFirstScene) {
    if (isRunning)
        throw TourFailure("The game is running already");
    if (otherDevice)
        otherDevice->Visit();
    ResetProcessState();
    log.Listen();
    Memory("tour").Set("starts", Starts() + 1);
    SharedRandom().Seed(seed + Starts());
    const int32_t otherDevice = Memory("devices").Has("present") ? Starts() : 0;
    if (!Preferences::Current().Has("deviceId"))
        Preferences::Current().SetText("deviceId", Format("{0:x32}", seed + otherDevice));
    Screen::SetSize(windowSize);
    Painter::Current().isOn = options.isWatched;
    // Opens the window now, not only at the first screenshot: the game needs it earlier to draw some pictures, such as
    // the workbench's icons of blocks.
    if (options.isWatched || !options.screenshots.empty())
        OpenWindow();
    if (options.isWatched)
        speakers.emplace();
    StartServers();
    StandIns::SlowAnswers::Current() = options.phone;
    TourVocabulary::RunStartHooks(*this);
    loadFirstScene();
    isRunning = true;
}

void Tour::StartEditor() {
    if (windowSize.x < windowSize.y)
        Resize(Options::deskSize);
    folder.CopyContent();
    Start(LoadEditor);
}

void Tour::Close() {
    if (!isRunning)
        throw TourFailure("The game is not running");
    EndGame();
    log.Listen();
    log.CheckErrors();
}

void Tour::EndGame() {
    if (std::exchange(isRunning, false))
        Stage::Current().Quit();
    speakers.reset();
    window.reset();
    ResetProcessState();
}

void Tour::Kill() {
    if (std::exchange(isKilled, true))
        return;
    folder.Keep();
    log.Stop();
}

void Tour::Bury() {
    EndGame();
    servers.reset();
    folder.Restore();
    // Resets isKilled only now, since code that runs at the end of the game could kill it again.
    isKilled = false;
    log.Listen();
    log.CheckErrors();
}

void Tour::KeepMoment(const std::string &name) {
    folder.Keep(name);
    moments[name] = {time.UtcNow(), Value(memory).Clone().AsDictionary(), windowSize, seed};
}

void Tour::ReturnTo(const std::string &name, TimeSpan later) {
    const auto kept = moments.find(name);
    if (kept == moments.end())
        throw TourFailure("No moment has been kept as " + name);
    const Moment &moment = kept->second;
    EndGame();
    servers.reset();
    folder.Restore(name);
    // Doesn't reset what steps have noted, since later steps compare it.
    for (const auto &[topic, value] : moment.memory)
        if (topic != "errors" && !topic.starts_with("noted "))
            memory.Set(topic, value.Clone());
    time.SetUtcNow(moment.time + later);
    windowSize = moment.windowSize;
    seed = moment.seed;
    expectedFailure.reset();
    log.Listen();
}

void Tour::PlayAside(const std::function<void()> &play) {
    const Dictionary kept = Value(memory).Clone().AsDictionary();
    const Vector2Int size = windowSize;
    const bool isConnected = Backend().IsRunning();
    StandIns::Backend::Dealings dealings = Backend().Exchange({});
    // The empty text allows every error that the game reports until `play` has returned.
    log.Announce("", false);
    play();
    log.CheckErrors();
    Memory("errors").Remove("");
    (void)Backend().TakeUnknown();
    (void)Backend().Exchange(std::move(dealings));
    isConnected ? Backend().Start() : Backend().Stop();
    for (const auto &[topic, value] : Value(memory).Clone().AsDictionary())
        if (topic != "errors")
            memory.Set(topic, kept.Has(topic) ? kept[topic] : Value(Dictionary()));
    windowSize = size;
}

// --- The backend ---

TimeSpan Tour::DelayOfAnswers() const {
    const Value *chosen = Memory("backend").Find("delay");
    return TimeSpan::FromMilliseconds(chosen ? Convert<int32_t>(*chosen) : options.delay);
}

// Starts the backend, or reads its seed files again if it runs already. While the tour is played, the database lies
// beside the saved files, so that the tour may remove or replace those.
void Tour::StartServers() {
    if (servers && servers->BuiltIn()) {
        try {
            return servers->BuiltIn()->ReadSeed(Servers::SeedFolder());
        } catch (const FormatError &error) {
            throw TourFailure(error.Message());
        }
    }
    Options chosen = options;
    chosen.seed = seed;
    if (const Value *isOffline = Memory("backend").Find("isOffline"))
        chosen.isOffline = isOffline->Get<bool>();
    const std::filesystem::path database = Servers::UsualDatabaseFile(options);
    const std::filesystem::path own = folder.Root() / "backend";
    // After a kill, the database still has the chosen events, so they aren't chosen again.
    const bool isNew = !exists(own);
    if (isNew && exists(database))
        copy(database.parent_path(), own, std::filesystem::copy_options::recursive);
    servers = std::make_unique<Servers>(chosen, own / database.filename());
    if (servers->BuiltIn())
        servers->BuiltIn()->SetDelay(DelayOfAnswers());
    if (servers->BuiltIn() && isNew)
        servers->BuiltIn()->Steer<StandIns::Calendar>()->Choose(std::vector<std::string>());
}

// Puts the database where a game with these saved files looks for it, so that one can go on playing with them. Events
// that the tour has chosen run on. Otherwise the usual ones do.
void Tour::LeaveBackend() {
    if (servers && servers->BuiltIn() && !Memory("calendar").Has("isChosen"))
        servers->BuiltIn()->Steer<StandIns::Calendar>()->Choose(std::nullopt);
    servers.reset();
    const std::filesystem::path own = folder.Root() / "backend",
                                left = Servers::UsualDatabaseFile(options).parent_path();
    if (!exists(own))
        return;
    remove_all(left);
    copy(own, left, std::filesystem::copy_options::recursive);
}

StandIns::Backend &Tour::Backend() {
    if (!servers)
        StartServers();
    if (!servers->BuiltIn())
        throw TourFailure("There is no built-in backend");
    return *servers->BuiltIn();
}

void Tour::CheckBackendKnowsAll() {
    if (!servers || !servers->BuiltIn())
        return;
    if (const std::vector<std::string> unknown = servers->BuiltIn()->TakeUnknown(); !unknown.empty())
        throw TourFailure("The backend doesn't know " + Join(", ", unknown));
}

// --- Copies of the process ---

void Tour::LiveOnAsCopy() {
    isCopy = true;
    LiveInWorldOfItsOwn(folder.Written());
    gs::util::BeginTimersAfterFork();
    if (!servers || !servers->BuiltIn())
        return;
    const bool isRunning = servers->BuiltIn()->IsRunning();
    // This forked process lacks the servers' threads, so the old servers can't be ended.
    (void)servers.release();
    StartServers();
    if (!isRunning)
        Backend().Stop();
    WebLoop::Current().SendAnewAfterFork();
}

// --- Time ---

void Tour::Frame(TimeSpan length) {
    if (!isRunning)
        throw TourFailure("The game is not running");
    if (options.isWatched) {
        window->WaitForFrame();
        // The game keeps its focus, even if whoever watches uses another window.
        const bool hasFocus = Patience::HasGameFocus();
        window->PollEvents();
        Stage::Current().SetFocused(hasFocus);
    }
    AutoPlayer::SeedNextBoard(seed);
    time.Step(length);
    if (isKilled)
        throw Killed();
    CheckBackendKnowsAll();
    if (options.isWatched)
        window->Present();
    log.CheckErrors();
    // A forked copy of the process exits at once, since it lacks the threads that a proper end would wait for.
    if (Stage::Current().IsAskedToQuit())
        return isCopy ? _exit(0) : Close();
    if (untoldPrizes && !isCopy)
        untoldPrizes->Look();
}

// A frame length for longer waits, so that fewer frames are played. Slow phones have such frames, too.
static constexpr TimeSpan slowFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 20);

static TimeSpan FrameAfterWaiting(TimeSpan waited, TimeSpan shortest) {
    return waited < TimeSpan::FromSeconds(10) ? shortest : TimeSpan::FromMilliseconds(250);
}

void Tour::Wait(TimeSpan span, const std::function<void()> &afterEachFrame) {
    const bool isShort = span < TimeSpan::FromMilliseconds(250);
    const TimeSpan shortest = afterEachFrame || isShort ? SteppedTime::usualFrame : slowFrame;
    for (TimeSpan waited; waited < span; waited += FrameAfterWaiting(waited, shortest)) {
        Frame(FrameAfterWaiting(waited, shortest));
        if (afterEachFrame)
            afterEachFrame();
    }
}

// Runs frames until `check` has no objection. The first ones are short, to notice early changes at once.
void Tour::WaitUntil(const std::function<Objection()> &check, TimeSpan limit) {
    const auto next = [](TimeSpan waited) {
        return FrameAfterWaiting(waited,
                                 waited < TimeSpan::FromMilliseconds(500) ? SteppedTime::usualFrame : slowFrame);
    };
    for (TimeSpan waited;; waited += next(waited)) {
        const Objection objection = check();
        if (objection.empty())
            return;
        if (waited >= limit)
            throw TourFailure(Format("{0} (after waiting {1:0.#} s)", objection, limit.TotalSeconds()));
        Frame(next(waited));
    }
}

void Tour::LetAnswersCome() {
    if (!isRunning || DelayOfAnswers() == TimeSpan())
        return;
    // One answer may lead to the next request, so three quiet frames are awaited. Some requests are repeated for ever,
    // so there is a limit.
    int quietFrames = 0;
    for (int frame = 0; quietFrames < 3 && frame < 200; ++frame) {
        Frame(slowFrame);
        quietFrames = Backend().IsAnswering() ? 0 : quietFrames + 1;
    }
}

// --- The screen ---

void Tour::Resize(const Vector2Int &size) {
    windowSize = size;
    Screen::SetSize(size);
    if (options.isWatched && window)
        window->SetSize(size);
}

void Tour::OpenWindow() {
    if (!window)
        window.emplace(Window::Options{.size = windowSize, .isOffscreen = !options.isWatched});
}

void Tour::TakePicture(const std::string &name) {
    const Dictionary taken = Memory("pictures");
    const int32_t number = CountIn(taken, name) + 1;
    taken.Set(name, number);
    if (options.screenshots.empty() || !isRunning)
        return Frame();
    Draw(TourFolder::Below(options.screenshots, number == 1 ? name + ".png" : Format("{0}-{1}.png", name, number)));
}

void Tour::Draw(const std::filesystem::path &file) {
    OpenWindow();
    Painter::Current().isOn = true;
    AutoPlayer::SeedNextBoard(seed);
    time.Step();
    Painter::Current().isOn = options.isWatched;
    WriteFile(absolute(file), Window::TakePicture()->EncodeToPng());
}

}
