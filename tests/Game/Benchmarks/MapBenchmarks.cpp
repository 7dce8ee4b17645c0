#include "Game/Benchmarks/RunningGame.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/DailySpinner/DailySpinnerV2SpinnerAnimator.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/PlainPopupConfigs.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "Game/Welcome/WelcomeFactoryDefinitions.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Window/Window.h"

#include <benchmark/benchmark.h>

extern thread_local int64_t allocations;

// Without a graphics card, the graphics driver paints the screen in other threads, and frames wait for them.
// LP_NO_RAST=1 leaves out the painting, GALLIUM_NOOP=1 all of the driver's work.
namespace Tarrowby {

namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// Runs the game in real time. The player has come to the second island, unless Start gets another level.
class Trip {
public:
    // What a stretch of the trip has cost. Times are in milliseconds; those of frames are the main thread's work.
    struct Leg {
        double waited = 0;
        double worked = 0;
        double longestFrame = 0;
        int frames = 0;
        int longFrames = 0;
    };

    explicit Trip(bool isDrawn) {
        if (isDrawn)
            window.emplace(Window::Options{.size = {1080, 1920}, .isOffscreen = true});
    }

    Leg Start(int32_t level = 10) {
        const auto launch = [this, level] {
            game.emplace(0);
            Norvex::RootProjectContext::OnAppInitialized().Add([this, level] {
                Services::Config()->Get<GameConfig>()->TutorialEnabled = false;
                ServiceRef<Norvex::ITutorialManager>()->SetEnabled(false);
                ServiceRef<User>()->SetUnlockedLevel(level);
                // No popups come to the map by themselves.
                Services::Config()->Get<PopupSequenceConfig>()->FromObject(
                    Dictionary{{"MapIdle", Dictionary{{"limitPerExecution", true}}}});
                // At this event the loading screen begins to fade.
                Services::Event()->AddEventHandler<RemoveTitleScreen>([this] { isMapSeen = true; });
            });
        };
        return ToMap(launch);
    }
    Leg ToMap(const Action &action) {
        isMapSeen = false;
        return Play(action, [this] { return isMapSeen; });
    }
    // Measures the action and the frames until isOver holds. The time of the action is part of the first frame.
    Leg Play(const Action &action, const std::function<bool()> &isOver) {
        Leg leg;
        const auto start = std::chrono::steady_clock::now();
        do {
            const double before = ThreadMilliseconds();
            if (leg.frames++ == 0)
                action();
            FrameLoop::Current().Step(window ? window->WaitForFrame() : usualFrame);
            const double work = ThreadMilliseconds() - before;
            leg.worked += work;
            leg.longestFrame = std::max(leg.longestFrame, work);
            leg.longFrames += work > 16;
            leg.waited = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
            if (leg.waited > 20'000)
                throw InvalidOperationError("Stuck in " + std::string(Flow().StateAnimator().CurrentState().name));
        } while (!isOver());
        return leg;
    }
    // Opens the popup before the player's level, from which EnterLevel goes on to the board.
    Leg OpenCard() {
        return Play([] { Flow().PlayLevel(ServiceRef<User>()->UnlockedLevel()); },
                    [] { return Shows(CanvasViewType::PRE_LEVEL); });
    }
    Leg EnterLevel() {
        return Play([] { Services::Popup()->CurrentPopup()->Affirmative(); },
                    [] { return Flow().IsInState("Game Entrance") || TakesMoves(); });
    }
    Leg Rest(int frames) {
        return Play({}, [&] { return --frames == 0; });
    }

    static GameController &Flow() { return *ServiceRef<GameController>(); }
    static bool TakesMoves() {
        return ServiceRef<InputControllerService>()->InputController().InputState() == MatchGame::InputState::SWAP;
    }
    static bool Shows(CanvasViewType::Id type) {
        const Norvex::AbstractPopup *popup = Services::Popup()->CurrentPopup();
        return popup && popup->Config()->type == type && popup->IsShowing();
    }

    static constexpr TimeSpan usualFrame = TimeSpan::FromTicks(166'667);

private:
    std::optional<Window> window;
    std::optional<RunningGame> game;
    bool isMapSeen = false;
};

// Frames of a map at rest. The only ones that allocate are those in which a bird begins to sing, or the game tries to
// reach the missing backend.
void TheMapAtRest(benchmark::State &state) {
    Trip trip(false);
    trip.Start();
    trip.Rest(600);
    int allocatingFrames = 0;
    for (auto _ : state) {
        const int64_t before = allocations;
        FrameLoop::Current().Step(Trip::usualFrame);
        allocatingFrames += allocations != before;
    }
    state.counters["allocating frames"] = allocatingFrames;
}
BENCHMARK(TheMapAtRest)->Iterations(1200)->Unit(benchmark::kMicrosecond);

// Launches the game, plays two levels and visits other pages of the map, drawn at 1080 by 1920. The first level takes
// longer, as all its parts are new.
void TheRoundTrip(benchmark::State &state) {
    Trip trip(true);
    const auto print = [](const char *name, const Trip::Leg &leg) {
        std::printf("%-16s %7.0f %7.0f %8.1f %7d %11d\n", name, leg.waited, leg.worked, leg.longestFrame, leg.frames,
                    leg.longFrames);
    };
    const auto note = [&](const char *name, const Trip::Leg &leg) {
        print(name, leg);
        print("  and after", trip.Rest(180));
    };
    const Action win = [] { Services::Event()->Dispatch<MatchGame::QuickWinLevel>(); };

    std::puts("ms:               waited  worked  longest  frames  over 16 ms");
    for (auto _ : state) {
        note("start to map", trip.Start());
        for (int round = 0; round < 2; ++round) {
            note("level's card", trip.OpenCard());
            note("play to board", trip.EnterLevel());
            trip.Play({}, Trip::TakesMoves);
            note("win card", trip.Play(win, [] { return Trip::Shows(CanvasViewType::WIN_LEVEL); }));
            note("card to map", trip.ToMap([] { Services::Popup()->CurrentPopup()->Close(); }));
        }
        for (int page = 0; page < 3; ++page)
            note("next page", trip.ToMap([] { IslandPagination::Find()->LoadNext(); }));
        note("far page", trip.ToMap([] { IslandPagination::Find()->LoadNewCurrent(1); }));
    }
}
BENCHMARK(TheRoundTrip)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

// All that analytics are told at the end of a level. It should stay under half a millisecond.
void ReportingARound(benchmark::State &state) {
    Trip trip(false);
    trip.Start();
    trip.OpenCard();
    trip.EnterLevel();
    trip.Play({}, Trip::TakesMoves);
    for (auto _ : state) {
        Services::Event()->Dispatch<RoundEndEvent>();
        state.PauseTiming();
        trip.Rest(5);
        state.ResumeTiming();
    }
}
BENCHMARK(ReportingARound)->Iterations(200)->Unit(benchmark::kMicrosecond);

// What each line of the log tells about a running level. It is put together at most once in a frame, in less than a
// tenth of a millisecond.
void TheContextOfTheLog(benchmark::State &state) {
    Trip trip(false);
    trip.Start();
    trip.OpenCard();
    trip.EnterLevel();
    trip.Play({}, Trip::TakesMoves);
    const ServiceRef<Norvex::ILogContextHandler> context;
    for (auto _ : state) {
        benchmark::DoNotOptimize(context->GetFullContext());
        state.PauseTiming();
        trip.Rest(1);
        state.ResumeTiming();
    }
}
BENCHMARK(TheContextOfTheLog)->Iterations(500)->Unit(benchmark::kMicrosecond);

// What reading the welcome screen's templates adds to the launch. Here they are read after the launch, to be timed
// alone.
void PreloadingTheWelcomeScreen(benchmark::State &state) {
    for (auto _ : state) {
        const auto installer =
            ContentLoader::Current().Load<Norvex::AssetInstaller>("welcome/lists/lateInstallers#welcome");
        std::vector<Ref<WelcomeFactoryDefinition>> definitions;
        const auto take = [&]<typename Definition>(std::string_view name, std::type_identity<Definition>) {
            const Field &field = *Type::OfObject(*installer).FindField(name);
            auto &taken = *static_cast<std::vector<Ref<Definition>> *>(field.In(dynamic_cast<void *>(installer.Get())));
            definitions.insert(definitions.end(), taken.begin(), taken.end());
            taken.clear();
        };
        take("eventDefinitions", std::type_identity<WelcomeEventFactoryDefinition>());
        take("featuredDefinitions", std::type_identity<WelcomeFeaturedFactoryDefinition>());
        Trip trip(false);
        trip.Start();
        const double before = ThreadMilliseconds();
        for (const Ref<WelcomeFactoryDefinition> &definition : definitions)
            ContentLoader::Current().Load<SceneObject>(definition->Template().GUID());
        state.SetIterationTime((ThreadMilliseconds() - before) / 1000);
    }
}
BENCHMARK(PreloadingTheWelcomeScreen)->Iterations(5)->Unit(benchmark::kMillisecond)->UseManualTime();

// A free spin of the daily wheel up to its stop, drawn at 1080 by 1920. No frame may take longer than 16 ms.
void TheDailyWheel(benchmark::State &state) {
    Trip trip(true);
    trip.Start();
    DailyRewardConfig &daily = *Services::Config()->Get<DailyRewardConfig>();
    daily.BypassClockValidation = daily.BypassConnectionValidation = true;
    Services::Popup()->DisplayImmediate(std::make_shared<DailySpinnerV2PopupConfig>());
    const auto wheel = [] {
        const Norvex::AbstractPopup *popup = Services::Popup()->CurrentPopup();
        return popup ? popup->GetComponentInChildren<DailySpinnerV2SpinnerAnimator>() : nullptr;
    };
    trip.Play({}, [&] { return wheel() && wheel()->Spinning(); });
    float angle = -1;
    // `rests` tells whether the daily wheel has stopped. The first 60 frames don't count, as it starts slowly.
    int frames = 0;
    const auto rests = [&] {
        const float before = std::exchange(angle, wheel()->GetCurrentRotationAngle());
        return ++frames > 60 && before == angle;
    };
    for (auto _ : state) {
        const Trip::Leg leg = trip.Play({}, rests);
        state.counters["frames"] = leg.frames;
        state.counters["longestFrame"] = leg.longestFrame;
    }
}
BENCHMARK(TheDailyWheel)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

// Breaks pieces, which fills the ring beside the board. A full ring wins a timer box. This may allocate nothing.
void TheRingOfATimerBox(benchmark::State &state) {
    Trip trip(false);
    trip.Start(28);
    ServiceRef<User>()->Tutorials().MarkCompleted("fomoBoxInLevel");
    trip.OpenCard();
    trip.EnterLevel();
    trip.Play({}, Trip::TakesMoves);
    if (!ServiceRef<IFomoBoxService>()->PotentialBox())
        state.SkipWithError("There is no box to be won");
    const auto counts = std::make_shared<GivenCounts>();
    Services::Container().BindInstance<MatchGame::IBoardStatsCollector>(counts);
    const auto breakAPiece = [&] {
        ++counts->explosiveness;
        Services::Event()->Dispatch<BoardStatsUpdated>();
    };
    // Other code allocates once a second, so only the frame with the fewest allocations counts.
    const auto allocationsOf = [](const Action &action) {
        int64_t least = INT64_MAX;
        for (int frame = 0; frame < 20; ++frame) {
            const int64_t before = allocations;
            action();
            FrameLoop::Current().Step(Trip::usualFrame);
            least = std::min(least, allocations - before);
        }
        return least;
    };
    const int64_t usual = allocationsOf({});
    for (auto _ : state)
        state.counters["allocations"] = double(allocationsOf(breakAPiece) - usual);
}
BENCHMARK(TheRingOfATimerBox)->Iterations(1)->Unit(benchmark::kMicrosecond);

}

}
