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

// Helper functions for the climb's screens, and the base class of its popups.
namespace Tarrowby {

class BiscaneClimbThemeData;

// "Biscuit climb" or "Champions' climb".
std::string ClimbTitle(const IBiscaneClimbSubQuestModel &tier);
std::string ChampionClimbStartDate(const IBiscaneClimbSubQuestModel &champion);
// In days, or on the last day in hours, minutes and seconds.
std::string ChampionClimbCountdown(int64_t milliseconds);
// The text for the time left, or for "ended" when there is none.
std::string TimeLeftInClimb(int64_t milliseconds);
// The milliseconds that are left of a time which began at start; never below 0.
int64_t RemainingInClimb(int64_t start, int64_t length);

// Shows the rewards in their order, and hides unused items.
void ShowClimbRewards(const std::vector<Ref<RewardItem>> &items, const Norvex::RewardModels &rewards);
// Plays the clip from its beginning. Does nothing if player is null.
void PlayClimbClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip);
void StopClimbClip(const Ref<ClipPlayer> &player);
// Calls 'dress' with the season's theme, if there is one. Not meant for the champions' climb, whose look no season
// changes.
void DressClimb(const Target &viewer, std::function<void(const BiscaneClimbThemeData &theme)> dress);

template <typename Config>
void ShowClimbPopup(const IBiscaneClimbQuestModel &climb) {
    const auto config = std::make_shared<Config>();
    config->ID = climb.Id();
    Norvex::Services::Popup()->DisplayImmediate(config);
}

// The base class of the climb's popups, which finds the climb and its current tier.
template <typename TConfig>
class BiscaneClimbPopup : public BaseEventPopup<TConfig> {
public:
    static void Describe(TypeDescription<BiscaneClimbPopup> type) {
        type.template Base<BaseEventPopup<TConfig>>().template Field<&BiscaneClimbPopup::biscaneClimbComponentDriver>(
            "biscaneClimbComponentDriver");
    }

protected:
    // Returns false if there is no climb. Even if there is one, `tier` may be null.
    bool Setup() override {
        // Popups are inactive until they are displayed, but this one's animations begin earlier, so it is activated
        // here.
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
