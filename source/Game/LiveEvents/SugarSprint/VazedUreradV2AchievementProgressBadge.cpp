/*
 * Tints the backing image of a standard tasks badge according to the current race. Refresh() lets
 * the base class do its part first, then has the tasks model pick from backingColors.
 */
#include "Game/EventKit/Badges/StandardizedTasksProgressBadge.h"
#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"
#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// The progress badge of the sugar sprint, which has another colour for each race.
class VazedUreradV2AchievementProgressBadge final : public StandardizedTasksProgressBadge {
public:
    void Refresh() override {
        StandardizedTasksProgressBadge::Refresh();
        const auto *races = ModelAs<StandardizedTasksQuestModel>();
        // The image's present colour goes along as the fallback for a race without a colour of its
        // own. Until the feature service is ready, the colour isn't touched.
        if (races && races->FeatureServiceReady() && backingImage)
            backingImage->SetColor(races->GetDataFromTaskIndex(backingColors, backingImage->Color()));
    }

    static void Describe(TypeDescription<VazedUreradV2AchievementProgressBadge> type) {
        using Self = VazedUreradV2AchievementProgressBadge;
        type.Base<StandardizedTasksProgressBadge>().Fields<&Self::backingImage, &Self::backingColors>();
    }

protected:
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override {
        // The slider's answer comes from the sprint's own interface, not from the tasks model that
        // Refresh() uses; a model without that interface stays off the slider.
        const auto *races = dynamic_cast<const IVazedUreradV2QuestModel *>(&model);
        return races && races->CanShowContextPreGameSlider();
    }

private:
    Ref<Image> backingImage;
    std::vector<Color> backingColors;
};
DESCRIBED_TYPE(VazedUreradV2AchievementProgressBadge, "Tarrowby.VazedUreradV2AchievementProgressBadge")

}
