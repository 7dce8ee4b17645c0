/*
 * Adds two steps for returning players to popup sequences: one grants a gift and shows it, the
 * other waits while a first gift is on its way. Both look up the gift models when they need them
 * and keep no record of gifts themselves.
 */
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Retention/ReturningPlayerGiftsModel.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace Norvex;

// An entry of a popup sequence that grants a returning player's gift, and shows it.
class LapsedPlayerV2RewardPopupData final : public SequencedPopup {
public:
    std::shared_ptr<PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        // Creating the popup is what grants the gift, so a call has a lasting effect. The loop
        // ends at the first active model that grants something; a gift of a later model has to
        // wait for another call. If nothing is due, there is no popup.
        for (ILapsedPlayerV2AchievementModel *gifts : FindAchievements<ILapsedPlayerV2AchievementModel>()) {
            if (const auto grant = gifts->IsActive() ? gifts->TryGrantReward(containerProvider.Get()) : std::nullopt)
                return CreateRewardPopupConfig(*scriptablePopupConfig, *grant->source, grant->rewardSetData);
        }
        return nullptr;
    }

    static void Describe(TypeDescription<LapsedPlayerV2RewardPopupData> type) {
        using Self = LapsedPlayerV2RewardPopupData;
        type.Base<SequencedPopup>().Fields<&Self::scriptablePopupConfig, &Self::containerProvider>();
    }

private:
    Ref<ScriptableMajorRewardFlowPopupConfig> scriptablePopupConfig;
    Ref<RewardContainerProvider> containerProvider;
};

// Holds the map's popups back for the one second until a new event has its first gift, so that a returning player sees
// that gift at once.
class FirstReturningPlayerGiftTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override {
        // The base gets onComplete before the routine starts, because the routine may complete at
        // once when no gift is awaited.
        ScriptableSequencedTrigger::Execute(std::move(onComplete));
        Services::Async()->StartRoutine(WaitForGift());
    }

    static void Describe(TypeDescription<FirstReturningPlayerGiftTrigger> type) {
        type.Base<ScriptableSequencedTrigger>();
    }

private:
    Routine WaitForGift() {
        // The models are looked up again at each check, so none is held across the wait. If there
        // are none, the wait ends.
        co_await WaitWhile([] {
            return std::ranges::any_of(FindAchievements<ReturningPlayerGiftsModel>(),
                                       [](const auto *gifts) { return gifts->IsFirstGiftComing(); });
        });
        Complete();
    }
};
DESCRIBED_TYPE(FirstReturningPlayerGiftTrigger, "Tarrowby.FirstReturningPlayerGiftTrigger")

DESCRIBED_TYPE(LapsedPlayerV2RewardPopupData, "Tarrowby.LapsedPlayerV2RewardPopupData")
DESCRIBED_TYPE(ScriptableSequencedPopup<LapsedPlayerV2RewardPopupData>,
               "Tarrowby.ScriptableSequencedLapsedPlayerV2RewardPopup")

}
