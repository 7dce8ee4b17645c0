#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/Launch/AssetInstaller.h"

// Tutorials without steps: templates that run by themselves, each shown when the player first reaches some point. A
// TutorialLauncher shows them. For tutorials with steps see ITutorialManager.h.
namespace Norvex {

class IUserStateService;

// The player has reached a point where a tutorial may be shown.
struct TutorialProgressEvent : GameEvent<TutorialProgressEvent> {
    // If empty, any tutorial for this trigger and level is shown.
    std::string id;
    int32_t trigger = 0;
    int64_t level = 0;
};
struct ShowTutorialEvent : GameEvent<ShowTutorialEvent> {
    std::string id;
    WeakReference asset;
    std::string text;
    bool disableLoadingOverlay = false;
    int32_t trigger = 0;
};
// The tutorial that was shown last is complete.
struct TutorialCompleteEvent : ContextlessEvent {};
struct TutorialActiveEvent : GameEvent<TutorialActiveEvent> {
    bool active = false;
};

class TutorialConfig final : public DataAsset {
public:
    struct TutorialData {
        // The tutorial is shown on the TutorialProgressEvent with the same three values.
        std::string id;
        int32_t trigger = 0;
        int32_t level = 0;

        WeakReference asset;
        std::string text;
        bool disableLoadingOverlay = false;
        // Given only once, even if the player quits the game early and sees the tutorial again.
        std::vector<RewardModel> rewards;
        // The game ignores this field and the next, which are free for designers' notes.
        bool skippable = false;
        std::string config;

        static void Describe(TypeDescription<TutorialData> type);
    };

    std::vector<TutorialData> tutorials;

    static void Describe(TypeDescription<TutorialConfig> type);
};

class TutorialRewardSource final : public IRewardSource {
public:
    std::optional<std::string> Id() const override { return "Tutorial"; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string Context() const override { return "Free"; }
};

// Has no functions, since it is only used through events.
class ITutorialService {
public:
    virtual ~ITutorialService() = default;
};

class TutorialManager final : public Target, public ITutorialService {
public:
    static constexpr std::string_view NO_CONFIG_ERROR = "Failed to load Tutorial Config with GUID.";

    // Does nothing until its TutorialConfig has been loaded.
    TutorialManager(IUserStateService &userState, EventService &eventService, AssetService &assets, TypedLogger &logger,
                    const WeakReference &configAsset);

    static void Describe(TypeDescription<TutorialManager> type);

private:
    void ConfigSetup(const Ref<TutorialConfig> &config);
    void OnProgress(TutorialProgressEvent &event);
    void OnComplete();
    void Pay(const TutorialConfig::TutorialData &tutorial);
    void Show(const TutorialConfig::TutorialData &tutorial);

    IUserStateService &userState;
    EventService &eventService;
    TypedLogger &logger;
    TutorialRewardSource tutorialRewardSource;
    std::vector<TutorialConfig::TutorialData> tutorials;
    std::string activeID;
};

class TutorialManagerInstaller final : public AbstractServiceInstaller<ITutorialService, TutorialManager> {
public:
    static void Describe(TypeDescription<TutorialManagerInstaller> type);

private:
    void SetConfigurationObject() override;

    WeakReference configAsset;
};

}
