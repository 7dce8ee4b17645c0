#include "Game/Achievements/AchievementValidators.h"
#include "Game/Retention/IRetentionModels.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/Sequences/SequencedPopup.h"

namespace Tarrowby {

using namespace Norvex;

// A candidate of a sequence that grants a returning player's gift, and shows it.
class LapsedPlayerV2RewardPopupData final : public SequencedPopup {
public:
    std::shared_ptr<PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        for (ILapsedPlayerV2AchievementModel *gifts : FindAchievements<ILapsedPlayerV2AchievementModel>()) {
            if (const auto grant = gifts->IsActive() ? gifts->TryGrantReward(containerProvider.Get()) : std::nullopt)
                return CreateRewardPopupConfig(*scriptablePopupConfig, *grant->source, grant->rewardSetData);
        }
        return nullptr;
    }

    static void Describe(TypeDescription<LapsedPlayerV2RewardPopupData> type) {
        type.Base<SequencedPopup>()
            .Field<&LapsedPlayerV2RewardPopupData::scriptablePopupConfig>("scriptablePopupConfig")
            .Field<&LapsedPlayerV2RewardPopupData::containerProvider>("containerProvider");
    }

private:
    Ref<ScriptableMajorRewardFlowPopupConfig> scriptablePopupConfig;
    Ref<DataAsset> containerProvider;
};
DESCRIBED_TYPE(LapsedPlayerV2RewardPopupData, "Tarrowby.LapsedPlayerV2RewardPopupData")
DESCRIBED_TYPE(ScriptableSequencedPopup<LapsedPlayerV2RewardPopupData>,
               "Tarrowby.ScriptableSequencedLapsedPlayerV2RewardPopup")

}
