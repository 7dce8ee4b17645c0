/*
 * Reports how long the start took and which experiment groups the player is in.
 * InitializationTracker notes two times when it is created, waits for the built-in services and
 * then for the AppInitialized blockade to lift, and only then dispatches both durations.
 * GameABGroupAnalytics reads the experiments from the client's configuration at Initialize and
 * again on each configuration change, and sends one event for each complete entry. Both rely on
 * Services, so neither may dispatch before the services exist.
 */
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/TrackedEvents.h"

#include "Engine/Analytics/ABGroupAnalytics.h"
#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Time.h"
#include "GameServices/Client.h"
#include "Hostside/Frames/FrameTime.h"

// What analytics are told once the game has started.
namespace Tarrowby {

using namespace Norvex;

// Stands in the first scene, and measures how long it takes until the player can play.
class InitializationTracker final : public Component {
public:
    static void Describe(TypeDescription<InitializationTracker> type) { type.Base<Component>(); }

private:
    static constexpr std::string_view APP_START = "AppStart_GameStart";
    static constexpr std::string_view GAME_START = "GameStart_PlayEnabled";

    void OnCreated() override {
        // Has to be read now, since by the time it is reported the clock has run on.
        // OnPlayButtonAvailable sends this stored value as the first span.
        realTimeSinceStartup = FrameTime::UnscaledSinceStart();
        appStartTime = DateTime::UtcNow();
        RootProjectContext::OnBuiltInServicesResolved().Add(Delegate(this, &InitializationTracker::OnServicesResolved));
    }
    void OnServicesResolved() {
        // The blockade service can't be asked in OnCreated, so this second wait begins only once
        // the services are resolved.
        Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized,
                                             Delegate(this, &InitializationTracker::OnPlayButtonAvailable));
    }
    void OnPlayButtonAvailable() {
        // Seconds become whole milliseconds: 2.5 gives 2500. The second span starts where this one
        // ends, at OnCreated.
        Tell(APP_START, int64_t(realTimeSinceStartup * 1000));
        Tell(GAME_START, DateTime::UtcNow().UnixMilliseconds() - appStartTime.UnixMilliseconds());
    }
    static void Tell(std::string_view what, int64_t milliseconds) {
        TimeSpanEvent event;
        event.ItemID = what;
        event.TimeSpan = milliseconds;
        Services::Event()->Dispatch(event);
    }

    float realTimeSinceStartup = 0;
    DateTime appStartTime;
};
DESCRIBED_TYPE(InitializationTracker, "Tarrowby.InitializationTracker")

// Tells analytics the player's groups in the device's own experiments, and in those that the live configuration lists:
//
//     "experiments": {"any name": [["test_id", "bigger-chests"], ["group_id", "b"]]}
class GameABGroupAnalytics final : public ABGroupAnalytics {
public:
    static constexpr std::string_view EXPERIMENTS = "experiments";
    static constexpr std::string_view TEST_ID = "test_id";
    static constexpr std::string_view GROUP_ID = "group_id";

    void Initialize() override {
        ABGroupAnalytics::Initialize();
        // Handles the configuration that is already there. The empty event will do, since the
        // handler ignores it and reads the configuration itself.
        OnConfigChange({});
    }
    static void Describe(TypeDescription<GameABGroupAnalytics> type) { type.Base<ABGroupAnalytics>(); }

private:
    void OnConfigChange(const ConfigChangeEvent &) override {
        HandleConfigChange(DictionaryAt(Services::Client()->Config(), EXPERIMENTS));
    }
    void HandleConfigChange(const Dictionary &experiments) override {
        if (experiments) {
            for (const auto &[name, experiment] : experiments) {
                if (experiment.IsList())
                    Tell(experiment.AsList());
            }
        }
        // Sent after the groups, once for each pass, even if the configuration lists no
        // experiments.
        Services::Event()->Dispatch<ExperimentCohortSendTrackingEvent>();
    }
    static void Tell(const List &experiment) {
        ABGroupEvent event;
        for (const Value &entry : experiment) {
            const List pair = entry.IsList() ? entry.AsList() : nullptr;
            // Skips only the malformed pair, so the others in the same experiment still count. The
            // length is checked before the entries are read.
            if (!pair || pair.Count() < 2 || !pair[0].IsText())
                continue;
            // The order of the pairs doesn't matter, and a repeated key overwrites the earlier
            // value. A value that can't be converted to text becomes empty.
            if (pair[0].AsText() == TEST_ID)
                event.TestID = TryConvert<std::string>(pair[1]).value_or("");
            else if (pair[0].AsText() == GROUP_ID)
                event.GroupID = TryConvert<std::string>(pair[1]).value_or("");
        }
        // A group means nothing without its test, so an experiment that lacks either one, or has
        // an empty one, is dropped.
        if (!event.TestID.empty() && !event.GroupID.empty())
            Services::Event()->Dispatch(event);
    }
};
DESCRIBED_TYPE(GameABGroupAnalytics, "Tarrowby.GameABGroupAnalytics")

}
