#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTab.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationClip.h"

namespace Tarrowby {

// Lets the popup's clips call the season's bar and panel, since clips can only call components of the popup itself.
// Don't list it in the popup's componentBinder: that would pass the model of the daily tasks to Setup, not the
// season's.
class SeasonalRewardsAnimEvent final : public Norvex::BindableModelComponent<IBaseQuestModel *> {
public:
    void Setup(IBaseQuestModel *const &data) override {
        model = dynamic_cast<ISeasonalRewardsMainQuestModel *>(data);
        if (!model)
            Norvex::Services::GetLogger<SeasonalRewardsAnimEvent>().Error(
                "Expecting data as SeasonalRewardsMainQuestModel!");
    }
    void Bind() override {}
    void Unbind() override {}

    void SetPipDestination() {
        if (topContainer)
            topContainer->SetPipTarget();
    }
    // A clip can pass the number 1, which leaves the marker on the previous tier.
    void RefreshSeasonalRewardsPanel(const ClipCall &call) {
        if (!rewardsPanel)
            return;
        if (call.number == 1)
            rewardsPanel->SetMarkerOnPreviousTier(true);
        rewardsPanel->EnterTab(call.text);
    }
    void AnimUnlockTierPipComplete() {
        if (topContainer)
            topContainer->SetAnimatingUnlockTier(false);
    }

    static void Describe(TypeDescription<SeasonalRewardsAnimEvent> type) {
        using Self = SeasonalRewardsAnimEvent;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::topContainer, &Self::rewardsPanel>()
            .Methods<&Self::SetPipDestination, &Self::RefreshSeasonalRewardsPanel, &Self::AnimUnlockTierPipComplete>();
    }

private:
    Norvex::IComponentBinder *FindBinder() const override { return nullptr; }

    Ref<SeasonalRewardsTopContainer> topContainer;
    Ref<SeasonalRewardsPanel> rewardsPanel;

    Ref<ISeasonalRewardsMainQuestModel> model;
};
DESCRIBED_TYPE(SeasonalRewardsAnimEvent, "Tarrowby.SeasonalRewardsAnimEvent")

}
