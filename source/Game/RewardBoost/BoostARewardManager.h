#pragma once

#include "Game/RewardBoost/IBoostARewardManager.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace Norvex {
struct AbstractTimeboxEventEvent;
struct TimeboxEventFinishedEvent;
struct TimeboxEventStartedEvent;
struct TimeboxEventUpdatedEvent;
}

namespace Tarrowby {

class BoostARewardData;
struct BoostARewardDooberAnimCompleted;

// While a boost runs, each booster that the player uses brings a reward. The boost is a timebox, whose data has the
// reward's "amount". The running boost is looked up when one begins or ends, and before each level.
class BoostARewardManager final : public IBoostARewardManager, public Norvex::IRewardSource, public Target {
public:
    struct Config {
        // The types of timeboxes that are boosts. If several run, the first in the list is used.
        std::vector<std::string> timeboxEventTypes;
        // The number of wins before the player may be reminded of a boost.
        int32_t cooldown = 0;
    };

    explicit BoostARewardManager(const Config &config);
    ~BoostARewardManager() override { EndLife(); }

    std::optional<std::string> Id() const override { return "boostAReward"; }
    std::optional<std::string> DisplayName() const override { return "boostAReward"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    std::shared_ptr<Norvex::ITimeboxEventModel> TimeboxState() const override { return timeboxState; }
    bool CanShowFTUE() const override;
    bool DontShowFtueReminder() const override;
    bool IsActive() const override;
    std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &booster) override;

    void RegisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) override;
    void UnregisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) override;
    void RegisterBooster(const std::string &boosterName, Component &button) override;
    void UnregisterBooster(const std::string &boosterName, Component &button) override;
    BoostARewardBinder *GetComponent(const std::string &timeboxEventType) const override;
    Component *GetBoosterButton(const std::string &booster) const override;

    bool CanShowTutorial() override { return IsActive() && (CanShowFTUE() || !DontShowFtueReminder()); }
    void SetState() override;
    void ResetStoredData() override;

    static void Describe(TypeDescription<BoostARewardManager> type);

private:
    template <typename T>
    using Registry = std::map<std::string, Ref<T>, std::less<>>;
    template <typename T>
    static void Register(Registry<T> &registry, const std::string &key, T &entry);
    template <typename T>
    static void Unregister(Registry<T> &registry, const std::string &key, const T &entry);

    static BoostARewardData &Data();
    void OnTimeboxChanged(Norvex::AbstractTimeboxEventEvent &event);
    void OnEnteringLevel();
    void OnLevelPreWin();
    void OnMovesArrived(BoostARewardDooberAnimCompleted &event);
    void Reward(std::string_view key, int32_t quantity);

    const Config config;
    Norvex::ITimeboxService::Timebox timeboxState;
    // How many rewards of moves are still flying. Each is granted when it arrives.
    int32_t movesOnTheirWay = 0;
    Registry<BoostARewardBinder> components;
    Registry<Component> boosters;
    Norvex::BusHandlers handlers;
};

class BoostARewardManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IBoostARewardManager, BoostARewardManager> {
public:
    static void Describe(TypeDescription<BoostARewardManagerInstaller> type);

private:
    void SetConfigurationObject() override;

    std::vector<std::string> timeboxEventTypes;
    int32_t cooldown = 0;
};

}
