#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbComponentDriver.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbPopupConfigs.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Game/Rewards/Flows/RewardItem.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
}

// What the screens of the climb share.
namespace Tarrowby {

class BiscaneClimbThemeData;

// "Biscuit climb" or "Champions' climb".
std::string ClimbTitle(const IBiscaneClimbSubQuestModel &tier);
std::string ChampionClimbStartDate(const IBiscaneClimbSubQuestModel &champion);
// From a day on in days.
std::string ChampionClimbCountdown(int64_t milliseconds);
// Of a window or pause.
std::string TimeLeftInClimb(int64_t milliseconds);
// Of a window or pause, in milliseconds; never below 0.
int64_t RemainingInClimb(int64_t start, int64_t length);

// In their order, as far as the items go. The others are hidden.
void ShowClimbRewards(const std::vector<Ref<RewardItem>> &items, const Norvex::RewardModels &rewards);
// From its beginning. Without a player nothing happens.
void PlayClimbClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip);
void StopClimbClip(const Ref<ClipPlayer> &player);
// Calls it every second, or no more.
void StartClimbClock(const Action &update);
void StopClimbClock(const Action &update);
// The season may dress the tiers, never the champions' climb. Without a season nothing is called.
void DressClimb(const Target &viewer, std::function<void(const BiscaneClimbThemeData &theme)> dress);

template <typename Config>
void ShowClimbPopup(const IBiscaneClimbQuestModel &climb) {
    const auto config = std::make_shared<Config>();
    config->ID = climb.Id();
    Norvex::Services::Popup()->DisplayImmediate(config);
}

// The base of its popups: finds the climb and its present tier.
template <typename TConfig>
class BiscaneClimbPopup : public BaseEventPopup<TConfig> {
public:
    static void Describe(TypeDescription<BiscaneClimbPopup> type) {
        type.template Base<BaseEventPopup<TConfig>>().template Field<&BiscaneClimbPopup::biscaneClimbComponentDriver>(
            "biscaneClimbComponentDriver");
    }

protected:
    // False without a climb. It may have no tier.
    bool Setup() override {
        // Popups wait switched off until they are displayed. What moves in this one begins before.
        this->Host()->SetActive(true);
        climb = nullptr;
        tier = nullptr;
        if (!BaseEventPopup<TConfig>::Setup())
            return false;
        climb = dynamic_cast<IBiscaneClimbQuestModel *>(this->Model());
        tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
        return bool(climb);
    }
    void SetupParts() const {
        if (biscaneClimbComponentDriver)
            biscaneClimbComponentDriver->SetupComponents(climb.Get());
    }

    Ref<IBiscaneClimbQuestModel> climb;
    Ref<IBiscaneClimbSubQuestModel> tier;

private:
    Ref<BiscaneClimbComponentDriver> biscaneClimbComponentDriver;
};

}
