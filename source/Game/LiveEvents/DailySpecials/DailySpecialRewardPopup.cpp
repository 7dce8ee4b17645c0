/*
 * Gives a sequence of popups the config for showing the daily tasks' unclaimed rewards, or null if
 * there are none to show. The claim is made while the config is created, so merely asking for the
 * config already changes the event. The look of the reward screen comes from the badge if there is
 * one, and otherwise from the configured title.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {

using namespace Norvex;

// A popup of a sequence: claims all rewards of the daily tasks that the player hasn't claimed yet, and shows them.
class DailySpecialRewardPopupData final : public SequencedPopup {
public:
    std::shared_ptr<PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        const auto rewards = FindService<IRewardFlowManager>();
        for (IDailySpecialGemModel *model : FindModels<IDailySpecialGemModel, IGemModelManager>()) {
            IRewardSource *source = model->RewardSource();
            // The order matters, since TryClaimAllTaskRewards changes the event: it runs only if
            // the rewards can be shown and the event is active. HasRewards is asked after the
            // claim. The first event that passes ends the loop, so another one keeps its rewards
            // for a later call.
            if (rewards && source && model->IsActive() && model->TryClaimAllTaskRewards() &&
                rewards->HasRewards({source}))
                return CreateRewardPopupConfig(*scriptablePopupConfig, *source, GetRewardSetData());
        }
        return nullptr;
    }

    static void Describe(TypeDescription<DailySpecialRewardPopupData> type) {
        type.Base<SequencedPopup>().Fields<&DailySpecialRewardPopupData::scriptablePopupConfig>();
    }

private:
    // Lets the rewards come out of the badge. If there is no badge yet, they are shown without it.
    std::shared_ptr<RewardSetData> GetRewardSetData() const {
        TypedLogger &logger = Services::GetLogger<DailySpecialRewardPopupData>();
        const Component *rect = ServiceRef<IUserInterfaceService>()->ComponentRegistry().Get(
            ScreenOrientation::Portrait, UIComponentRegistryKey::DailySpecialBadge);
        if (const auto badge = rect ? rect->GetComponent<IDailySpecialGemBadge>() : nullptr)
            return badge->RewardSetData();
        // A missing rectangle is only worth a warning, since the badge may not be there yet. A
        // registered rectangle without the badge component is an error.
        logger.Log(rect ? LogLevel::Error : LogLevel::Warn,
                   rect ? "[GetRewardSetData] DailySpecialGemBadge component is null."
                        : "[GetRewardSetData] DailySpecialBadge rect is null.");
        const auto withoutBadge = std::make_shared<RewardSetData>();
        withoutBadge->containerScreenTitleTextKey = withoutBadge->rewardsScreenTitleTextKey =
            scriptablePopupConfig->Data()->title;
        return withoutBadge;
    }

    // Must be set, because it is used without a check both for the config and for the title.
    Ref<ScriptableMajorRewardFlowPopupConfig> scriptablePopupConfig;
};
DESCRIBED_TYPE(DailySpecialRewardPopupData, "Tarrowby.DailySpecialRewardPopupData")
DESCRIBED_TYPE(ScriptableSequencedPopup<DailySpecialRewardPopupData>,
               "Tarrowby.ScriptableDailySpecialRewardFlowSequencedEventPopup")

}
